/*
 * Renders the pill that sums up a message's reactions: one icon per kind of reaction, followed by
 * the overall count, with a spoken description for screen readers.
 */
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import styles from './MessageLikeDisplayWidget.module.css'
import { getReactionIcon, getReactionName } from './reactionEmojis'
import type { sortedReactions } from './sortedReactions'

interface Props {
  /**
   * Ids must be unique, since they serve as React keys.
   */
  votes: ReturnType<typeof sortedReactions>
  onTap: () => void
}

/** The emojis that a message was given, and the total number of reactions. */
export function MessageLikeDisplayWidget({ votes, onTap }: Props) {
  // Counts of 2 and 3 give 5. A total of 0 hides the number but keeps the emojis.
  const total = votes.reduce((sum, { count }) => sum + count, 0)
  // An emoji unknown to this version has an empty name, so " 3" is trimmed to "3".
  const descriptions = votes.map(({ id, count }) => `${getReactionName(id)} ${count}`.trim())
  return (
    <TapHigh
      className={styles.pill}
      aria-label={`${S.current.reactions}: ${descriptions.join(', ')}`}
      onTap={onTap}
    >
      {votes.map(({ id }) => (
        <SvgIcon key={id} name={getReactionIcon(id)} size={16} className={styles.emoji} />
      ))}
      {total > 0 && (
        <span key={total} className={styles.total}>
          {total}
        </span>
      )}
    </TapHigh>
  )
}
