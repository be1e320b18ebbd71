/*
 * Small signs without state: the caller decides whether one is shown, and CSS classes style it.
 * The muted and pinned ones are inline drawings whose label tells a screen reader what they mean.
 * It is read while rendering, so the strings must be loaded by then.
 */
import { S } from '../../../l10n/S'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import styles from './signs.module.css'

/** The persona's gender, at the corner of its picture. */
export const GenderSign = ({ isFemale }: { isFemale: boolean }) => (
  <PictureIcon name={isFemale ? 'ic_ai_femail' : 'ic_ai_mail'} size={20} className={styles.gender} />
)

export const MutedSign = () => (
  <svg className={styles.sign} viewBox="0 0 16 16" role="img" aria-label={S.current.muteNotifications}>
    <path d="M4.3 10.900V7.200a3.7 3.7 0 0 1 6.2-2.700M11.7 7.600v3.300l1.1 1.200H5.500M6.8 13.900q1.2.7 2.4 0M2.5 2.500l11 11" />
  </svg>
)

export const PinnedSign = () => (
  <svg className={styles.sign} viewBox="0 0 16 16" role="img" aria-label={S.current.pinChat}>
    <path d="M5.6 2.500h4.800M6.3 2.500v4.200L4 9.700h8L9.7 6.700V2.500M8 9.700v4" />
  </svg>
)
