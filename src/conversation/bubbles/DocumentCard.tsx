/*
 * Draws a shared document as a cover with a title, where the document's kind picks the
 * placeholder, the icon and the page that a tap opens. The tap logs the conversation id, puts the
 * debug prefix before the link and hands a copy of the product to that page.
 */
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { DocumentBody } from '../../model/message/MessageBody'
import { reportPage, slideDeckPage } from '../../routes/pages'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { CardCover } from './CardCover'
import styles from './DocumentCard.module.css'
import type { BubbleProps } from './frame/BubbleProps'

/** Card that opens a report or slides. */
export function DocumentCard({
  message,
  document: { kind, product, title, coverUrls },
}: BubbleProps & { document: DocumentBody }) {
  const isSlides = kind === 'slides'
  const open = () => {
    inAppLogUtil.logInfo(`Opens ${kind} ${product.conversation_id}`)
    // Copies the product, so the prefix never ends up in the message itself. A missing link
    // becomes the bare prefix, or an empty string without one.
    const productToOpen = { ...product, link_url: addDebugPrefix(product.link_url) }
    // Reports also get the message, and their title and first cover replace fields of the same
    // name in the product.
    if (isSlides) void slideDeckPage.open(productToOpen)
    else void reportPage.open({ message, product: { ...productToOpen, title, cover: coverUrls[0] } })
  }
  return (
    <TapHigh className={styles.card} onTap={open}>
      <CardCover
        message={message}
        urls={coverUrls}
        placeholder={isSlides ? 'ppt_placeholder' : 'report_placeholder'}
      />
      <p className={styles.title}>
        <span dir="auto">{title}</span>
        <SvgIcon name={isSlides ? 'icon_ppt_new' : 'icon_report_new'} size={16} />
      </p>
    </TapHigh>
  )
}

/** Prepends the URL prefix from the developer settings, if there is one. */
const addDebugPrefix = (link = '') =>
  `${locator.find(StorageService).storage.get('debug_url_append_text') ?? ''}${link}`
