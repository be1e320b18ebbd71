/*
 * Turns the web links in a message's payload into one chip with up to three site icons and the
 * total count. A tap hands the whole list to the sources dialog, so five links show three icons
 * and "5 Sources", and the dialog gets all five.
 */
import { observer } from 'mobx-react-lite'
import { sourceWithFavicon } from '../../../ui/dialogs/sourceWithFavicon'
import { sourcesDialog } from '../../../ui/pages'
import { ErrorLay } from '../../../ui/widgets/images/ErrorLay'
import { UrlImage } from '../../../ui/widgets/images/UrlImage'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import type { BubbleProps } from '../frame/BubbleProps'
import styles from './GroupChatWebLink.module.css'

/** The web sources of an answer, shown below it. */
export const GroupChatWebLink = observer(function GroupChatWebLink({ message }: BubbleProps) {
  // A missing payload or a missing list counts as empty, so the chip disappears instead of
  // announcing zero sources.
  const sources = (message.payload?.web_links ?? []).map(sourceWithFavicon)
  if (sources.length === 0) return null
  return (
    <TapHigh className={styles.chip} onTap={() => void sourcesDialog.open({ sources })}>
      <span className={styles.icons}>
        {sources.slice(0, 3).map(({ icon }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same site may be listed twice
          <span key={index}>
            <UrlImage url={icon} width={16} height={16} radius={8} errorWidget={<ErrorLay />} />
          </span>
        ))}
      </span>
      {sources.length} Sources
    </TapHigh>
  )
})
