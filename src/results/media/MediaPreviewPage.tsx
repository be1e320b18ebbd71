import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import type { MediaItem } from '../../chat/model/MediaItem'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { ViewerImage } from '../../ui/media/viewer/ViewerImage'
import { ZoomPager } from '../../ui/media/viewer/ZoomPager'
import { CommonIconWidget } from '../../ui/widgets/images/CommonIconWidget'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { downloadMedia } from '../downloadMedia'
import styles from './MediaPreviewPage.module.css'

interface Props {
  items: readonly MediaItem[]
  initialIndex: number
  onRemix?: (() => void) | undefined
}

/** A conversation's pictures and films, one at a time. */
export const MediaPreviewPage = observer(function MediaPreviewPage({ items, initialIndex, onRemix }: Props) {
  const [index, setIndex] = useState(initialIndex)
  const remix = () => {
    navigator.pop()
    onRemix?.()
  }
  return (
    <div className={styles.page}>
      <ZoomPager count={items.length} index={index} onIndexChange={setIndex} maxScale={() => 5}>
        {(page) => {
          const { type, url, thumbnail, cover } = items[page]!
          if (type === 'image') return <ViewerImage item={{ url, thumbnail }} />
          // biome-ignore lint/a11y/useMediaCaption: nobody has written any
          return page === index && <video src={url} poster={cover} autoPlay loop playsInline />
        }}
      </ZoomPager>
      <div className={styles.top}>
        {items.length > 1 && (
          <p>
            {index + 1} / {items.length}
          </p>
        )}
        <CommonIconWidget icon="ic_mine_close" label={S.current.close} onTap={() => navigator.pop()} />
      </div>
      <div className={styles.bottom}>
        {onRemix && (
          <TapHigh className={styles.remix} onTap={remix}>
            {S.current.remix}
          </TapHigh>
        )}
        <CommonIconWidget
          icon="ic_new_icon_download"
          label={S.current.download}
          onTap={() => void downloadMedia(items[index]!.url)}
        />
      </div>
    </div>
  )
})
