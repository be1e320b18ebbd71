/*
 * Draws the gender badge from a named icon, and the muted and pinned marks from inline paths.
 * Nothing here checks a group's state, so callers render a mark only when it applies. The two
 * marks carry a translated label, as the drawing alone says nothing to a screen reader.
 */
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import styles from './statusIcons.module.css'

/** The persona's gender, at the corner of its avatar. */
export const GenderBadge = ({ isFemale }: { isFemale: boolean }) => (
  <SvgIcon name={isFemale ? 'ic_ai_femail' : 'ic_ai_mail'} size={20} className={styles.gender} />
)

export const MutedIcon = () => (
  <svg className={styles.sign} viewBox="0 0 16 16" role="img" aria-label={S.current.muteNotifications}>
    <path d="M4.3 10.900V7.200a3.7 3.7 0 0 1 6.2-2.700M11.7 7.600v3.300l1.1 1.200H5.500M6.8 13.900q1.2.7 2.4 0M2.5 2.500l11 11" />
  </svg>
)

export const PinnedIcon = () => (
  <svg className={styles.sign} viewBox="0 0 16 16" role="img" aria-label={S.current.pinChat}>
    <path d="M5.6 2.500h4.800M6.3 2.500v4.200L4 9.700h8L9.7 6.700V2.500M8 9.700v4" />
  </svg>
)
