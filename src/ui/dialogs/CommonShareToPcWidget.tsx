/*
 * Shows a sheet with two buttons, one that copies a link and one that shares a text. `show` opens
 * the sheet as a page of the navigator and passes the props through. Each button first reports an
 * analytics event that depends on `kind` and then starts its action. Neither of them closes the
 * sheet.
 */
import { observer } from 'mobx-react-lite'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { shareOrFallback } from '../../platform/share/shareOrFallback'
import { copyLink } from '../feedback/copyLink'
import type { SvgName } from '../pictures/SvgName'
import { SvgIcon } from '../widgets/SvgIcon'
import { TapHigh } from '../widgets/TapHigh'
import { BottomSheet } from './BottomSheet'
import styles from './CommonShareToPcWidget.module.css'
import { copyLinkEvent, type MessageToPcEnum, shareEvent } from './MessageToPcEnum'

interface Props {
  link: string
  /**
   * The link isn't added to the shared data, so recipients only get it if this text contains it.
   */
  shareText: string
  title: string
  content: string
  /**
   * Selects the analytics events for both buttons, and is also sent along as their `type`.
   */
  kind: MessageToPcEnum
}

/**
 * `ShareSheet` has to be wrapped in a function, because the constant is only initialized further
 * down. Reading it directly here would throw when the module loads.
 */
const shareSheet = page<Props>('/CommonShareToPcWidget', () => ShareSheet, { kind: 'sheet' })

/** Sheet for sending a link to a desktop computer, to continue there. */
export const CommonShareToPcWidget = {
  /** Resolves when the sheet is closed. */
  show: (props: Props): Promise<void> => shareSheet.open(props),
}

const ShareSheet = observer(function ShareSheet({ link, shareText, title, content, kind }: Props) {
  const trackEvent = (event: (typeof copyLinkEvent)[MessageToPcEnum]) =>
    locator.find(AnalyticsManager).event(event, { type: kind })

  const copy = () => {
    // Tracked before copying, so the event counts taps and not successful copies.
    trackEvent(copyLinkEvent[kind])
    void copyLink(link)
  }
  const share = () => {
    trackEvent(shareEvent[kind])
    const shareData = { text: shareText, title: S.current.share }
    // The fallback copies `link` and not `shareText`.
    void shareOrFallback(shareData, () => copyLink(link))
  }
  return (
    <BottomSheet className={styles.sheet}>
      <h2>{title}</h2>
      <p>{content}</p>
      <div className={styles.buttons}>
        <RoundButton icon="mine_code_link" label={S.current.copyLink} onTap={copy} />
        <RoundButton icon="ic_chart_top_share" label={S.current.share} onTap={share} />
      </div>
    </BottomSheet>
  )
})

function RoundButton({ icon, label, onTap }: { icon: SvgName; label: string; onTap: () => void }) {
  return (
    <TapHigh className={styles.button} onTap={onTap}>
      <span className={styles.disc}>
        <SvgIcon name={icon} size={32} />
      </span>
      {label}
    </TapHigh>
  )
}
