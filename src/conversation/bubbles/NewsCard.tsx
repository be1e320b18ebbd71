import { inAppLogUtil } from '../../core/inAppLogUtil'
import type { NewsBody } from '../../model/message/MessageBody'
import { picture } from '../../ui/pictures/picture'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './NewsCard.module.css'
import { openNewsDetail } from './openNewsDetail'

/** An article that somebody shares. */
export function NewsCard({ news: { id, title, summary, picture: url } }: { news: NewsBody }) {
  const open = () => {
    inAppLogUtil.logInfo(`Opens what was shared: news ${id}`)
    void openNewsDetail(id)
  }
  return (
    <TapHigh className={styles.card} onTap={open}>
      <div className={styles.cover}>
        {url === undefined ? (
          <img src={picture('template_list_image_placeholder')} alt="" />
        ) : (
          <NetworkImage
            url={url}
            placeholder={<BuildShimmerContainer />}
            errorView={<img src={picture('news_error_1')} alt="" />}
          />
        )}
      </div>
      <h3>{title}</h3>
      {summary && <p>{summary}</p>}
    </TapHigh>
  )
}
