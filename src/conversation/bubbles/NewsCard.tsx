/*
 * Shows a news article's cover, title and optional summary as one tappable card, which logs the
 * article's id and then opens its details. A missing cover URL gives a fixed placeholder, whereas
 * a cover that fails to load gives a separate error picture.
 */
import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { NewsBody } from '../../model/message/MessageBody'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './NewsCard.module.css'
import { toNewsDetail } from './toNewsDetail'

/** A shared news article. */
export function NewsCard({ news: { id, title, summary, imageUrl: url } }: { news: NewsBody }) {
  const open = () => {
    inAppLogUtil.logInfo(`Opens shared news ${id}`)
    // The result isn't awaited, so the tap handler returns at once.
    void toNewsDetail(id)
  }
  return (
    <TapHigh className={styles.card} onTap={open}>
      <div className={styles.cover}>
        {url === undefined ? (
          <img src={svgUrl('template_list_image_placeholder')} alt="" />
        ) : (
          <NetworkImage
            url={url}
            placeholder={<BuildShimmerContainer />}
            errorView={<img src={svgUrl('news_error_1')} alt="" />}
          />
        )}
      </div>
      <h3>{title}</h3>
      {summary && <p>{summary}</p>}
    </TapHigh>
  )
}
