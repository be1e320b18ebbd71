/*
 * Shows an article as a tappable card: a cover, the message's content as headline, and a summary
 * when the payload has one. What a tap does is left to the caller.
 */
import { observer } from 'mobx-react-lite'
import { picture } from '../../../ui/pictures/picture'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import type { BodyProps } from '../frame/BodyProps'
import styles from './NewsCard.module.css'

/** An article that somebody shares. */
export const NewsCard = observer(function NewsCard({
  message: { content, attachments, payload },
  onTap,
}: BodyProps & { onTap: () => void }) {
  // Only the first attachment can give the cover. Without any, a fixed placeholder is shown and
  // nothing is loaded.
  const [cover] = attachments ?? []
  const { attachment_aigc_url: drawn, attachment_url: url } = cover ?? {}
  return (
    <TapHigh className={styles.card} onTap={onTap}>
      <div className={styles.cover}>
        {cover ? (
          <NetworkImage
            url={(drawn === 'null' ? '' : drawn) || url || ''}
            placeholder={<BuildShimmerContainer />}
            errorView={<img src={picture('news_error_1')} alt="" />}
          />
        ) : (
          <img src={picture('template_list_image_placeholder')} alt="" />
        )}
      </div>
      <h3>{content}</h3>
      {payload?.shareSumary && <p>{payload.shareSumary}</p>}
    </TapHigh>
  )
})
