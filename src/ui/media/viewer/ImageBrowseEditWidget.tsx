/*
 * Renders a full-screen pager over a list of images, with a close button and a download button.
 * The index of the visible image is state of this component: the pager reports a page change
 * through `setIndex`, and the new value flows back into the pager, the counter and the download
 * callback. Closing pops the navigator, while the download itself is left to the caller.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { CommonIconWidget } from '../../widgets/images/CommonIconWidget'
import type { ImageItem } from '../../widgets/images/ImageItem'
import styles from './ImageBrowseEditWidget.module.css'
import { ViewerImage } from './ViewerImage'
import { Zoomable, ZoomPager } from './ZoomPager'

interface Props {
  items: readonly ImageItem[]
  initialIndex: number
  /** Called by the download button, with the index of the visible image. */
  onAction: (index: number) => void
}

/** Shows one image at a time in full screen, with a button to download it. */
export const ImageBrowseEditWidget = observer(function ImageBrowseEditWidget(props: Props) {
  const { items, initialIndex, onAction } = props
  // `initialIndex` only seeds the state, so a later change of the prop doesn't move the pager.
  // Zero-based: at index 0 of 3, the counter reads "1 / 3".
  const [index, setIndex] = useState(initialIndex)
  return (
    <div className={styles.page} data-whole-window="turned">
      <h2 hidden>{S.current.preview}</h2>
      <ZoomPager count={items.length} index={index} onIndexChange={setIndex}>
        {(page) => (
          <Zoomable>
            <ViewerImage item={items[page]!} />
          </Zoomable>
        )}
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
        <CommonIconWidget
          icon="ic_new_icon_download"
          label={S.current.download}
          onTap={() => onAction(index)}
        />
      </div>
    </div>
  )
})
