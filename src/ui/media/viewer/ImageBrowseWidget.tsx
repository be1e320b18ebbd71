/*
 * Renders a pager over a list of images in a bottom sheet, with a counter if there is more than
 * one. Pager and counter share one index, which changes when the pager reports a new page.
 */
import { useState } from 'react'
import { S } from '../../../l10n/S'
import { BottomSheet } from '../../dialogs/BottomSheet'
import type { ImageItem } from '../../widgets/images/ImageItem'
import styles from './ImageBrowseWidget.module.css'
import { ViewerImage } from './ViewerImage'
import { Zoomable, ZoomPager } from './ZoomPager'

interface Props {
  items: readonly ImageItem[]
  initialIndex: number
}

/** Images to swipe through, in a sheet that covers most of the screen. */
export function ImageBrowseWidget({ items, initialIndex }: Props) {
  // Starts at `initialIndex` and is then driven by the pager alone. It counts from 0, so the
  // counter adds 1.
  const [index, setIndex] = useState(initialIndex)
  return (
    <BottomSheet className={styles.sheet}>
      <h2 hidden>{S.current.preview}</h2>
      {items.length > 1 && (
        <p className={styles.counter}>
          {index + 1} / {items.length}
        </p>
      )}
      <ZoomPager count={items.length} index={index} onIndexChange={setIndex}>
        {(page) => (
          <Zoomable>
            <ViewerImage item={items[page]!} />
          </Zoomable>
        )}
      </ZoomPager>
    </BottomSheet>
  )
}
