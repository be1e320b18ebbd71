import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { DocumentBody } from '../../model/message/MessageBody'
import { chatAiSlidesPptPage, reportDetailPage } from '../../routes/pages'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { Cover } from './Cover'
import styles from './DocumentCard.module.css'
import type { BodyProps } from './frame/BodyProps'

/** A report or a slide deck, to be opened. */
export function DocumentCard({
  message,
  document: { kind, product, title, covers },
}: BodyProps & { document: DocumentBody }) {
  const isSlides = kind === 'slides'
  const open = () => {
    inAppLogUtil.logInfo(`Opens ${kind} ${product.conversation_id}`)
    const whole = { ...product, link_url: withTestText(product.link_url) }
    if (isSlides) void chatAiSlidesPptPage.open(whole)
    else void reportDetailPage.open({ message, product: { ...whole, title, cover: covers[0] } })
  }
  return (
    <TapHigh className={styles.card} onTap={open}>
      <Cover message={message} urls={covers} standIn={isSlides ? 'ppt_placeholder' : 'report_placeholder'} />
      <p className={styles.title}>
        <span dir="auto">{title}</span>
        <PictureIcon name={isSlides ? 'icon_ppt_new' : 'icon_report_new'} size={16} />
      </p>
    </TapHigh>
  )
}

/** The developer page may put another host in front of all links. */
const withTestText = (link = '') =>
  `${locator.find(StorageService).storage.get('debug_url_append_text') ?? ''}${link}`
