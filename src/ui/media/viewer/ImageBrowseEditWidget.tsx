import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { CommonIconWidget } from '../../widgets/images/CommonIconWidget'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { FullScreenPager } from './FullScreenPager'
import { ViewerImage } from './ViewerImage'

interface Props {
  items: readonly ImageItem[]
  initialIndex: number
  /** What the button below does with the picture in sight. */
  onAction: (index: number) => void
}

export const ImageBrowseEditWidget = observer(function ImageBrowseEditWidget(props: Props) {
  const { items, initialIndex, onAction } = props
  const download = (index: number) => (
    <CommonIconWidget icon="ic_new_icon_download" label={S.current.download} onTap={() => onAction(index)} />
  )
  return (
    <FullScreenPager count={items.length} initialIndex={initialIndex} actions={download}>
      {(page) => <ViewerImage item={items[page]!} />}
    </FullScreenPager>
  )
})
