import { useRef } from 'react'
import type { ReportImageUrl } from '../../model/product/ReportDetailModel'
import { chatMixedMediaViewerDialog } from '../../ui/pages'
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

/** The head of a report: its cover, and before it its title and its pictures. */
export function ReportHorizontalMediaBrowseWidget({ cover, images: pictures, title }: Props) {
  const head = useRef<HTMLDivElement>(null)
  const [gone, drop] = useFailedImages()
  const found = pictures.flatMap(({ url, title }): ImageItem[] =>
    url && !gone.includes(url) ? [{ url, thumbnail: url, title }] : [],
  )
  const open = (initialIndex: number) => {
    const images: ImageItem[] = [{ url: cover, thumbnail: cover, source: 'AI Report' }, ...found]
    const items = images.map((image) => ({ type: 'image', image }) as const)
    void chatMixedMediaViewerDialog.open({ items, initialIndex, title })
  }
  const scroll = (way: number) => {
    head.current!.style.setProperty('--way', String(Math.max(0, way)))
    head.current!.toggleAttribute('data-passed', way >= 1)
  }
  return (
    <div ref={head} className={styles.head}>
      <TapHigh className={styles.cover} aria-label={title} onTap={() => open(0)}>
        <NetworkImage
          url={cover}
          placeholder={<BuildShimmerContainer tone="grey" />}
          errorView={<img className={styles.standIn} src={svgUrl('report_placeholder')} alt="" />}
          fadesIn
        />
      </TapHigh>
      <ReportHorizontalScrollerChangeWidget
        title={title}
        items={found}
        onTap={(index) => open(index + 1)}
        onBackgroundTap={() => open(0)}
        onImageError={drop}
        onScroll={scroll}
      />
    </div>
  )
}
