/*
 * Lays a scrollable strip with the title and images over a report's cover, and opens the viewer
 * for whichever is tapped. Images that fail to load are reported by the strip, collected by
 * `useFailedImages` and left out of both strip and viewer until they can be loaded. The strip also
 * reports its scroll progress, which is handed to the style sheet.
 */
import { useRef } from 'react'
import type { ReportImageUrl } from '../../model/product/ReportDetailModel'
import { reportMediaViewer } from '../../ui/pages'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import type { ImageItem } from '../../ui/widgets/images/ImageItem'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { useFailedImages } from '../answer/useFailedImages'
import styles from './ReportHorizontalMediaBrowseWidget.module.css'
import { ReportHorizontalScrollerChangeWidget } from './ReportHorizontalScrollerChangeWidget'

interface Props {
  cover: string
  images: readonly Pick<ReportImageUrl, 'url' | 'title'>[]
  title: string
}

/** The header of a report: its cover, with the title and the images on top. */
export function ReportHorizontalMediaBrowseWidget({ cover, images, title }: Props) {
  const head = useRef<HTMLDivElement>(null)
  const [failedUrls, addFailedUrl] = useFailedImages()
  // Strip and viewer must both use this filtered list, or their indexes would drift apart. If b of
  // the images a, b and c has failed, c has index 1 here and 2 in the viewer, where the cover
  // comes first. A URL that occurs twice disappears in both places.
  const availableImages = images.flatMap(({ url, title }): ImageItem[] =>
    url && !failedUrls.includes(url) ? [{ url, thumbnail: url, title }] : [],
  )
  const openViewer = (initialIndex: number) => {
    const allImages: ImageItem[] = [{ url: cover, thumbnail: cover, source: 'AI Report' }, ...availableImages]
    const items = allImages.map((image) => ({ type: 'image', image }) as const)
    void reportMediaViewer.open({ items, initialIndex, title })
  }
  // Progress is measured in widths of the title: 0.5 when half of it has scrolled by. Negative
  // values, as from overscrolling, become 0, whereas values above 1 are passed on. Setting them on
  // the element avoids a render for each scroll event.
  const updateProgress = (progress: number) => {
    head.current!.style.setProperty('--way', String(Math.max(0, progress)))
    head.current!.toggleAttribute('data-passed', progress >= 1)
  }
  return (
    <div ref={head} className={styles.head}>
      <TapHigh className={styles.cover} aria-label={title} onTap={() => openViewer(0)}>
        <NetworkImage
          url={cover}
          placeholder={<BuildShimmerContainer tone="grey" />}
          errorView={<img className={styles.placeholder} src={svgUrl('report_placeholder')} alt="" />}
          fadesIn
        />
      </TapHigh>
      <ReportHorizontalScrollerChangeWidget
        title={title}
        items={availableImages}
        onTap={(index) => openViewer(index + 1)}
        onBackgroundTap={() => openViewer(0)}
        onImageError={addFailedUrl}
        onScroll={updateProgress}
      />
    </div>
  )
}
