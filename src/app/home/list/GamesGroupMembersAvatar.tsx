import { scaledLength } from '../../../ui/look/scaledLength'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import styles from './GamesGroupMembersAvatar.module.css'

const size = 13
const overlap = 4

/** The avatars of a game's first three players, in a row below the game's image. */
export function GamesGroupMembersAvatar({ players }: { players: readonly Record<string, unknown>[] }) {
  if (players.length === 0) return null
  return (
    <div className={styles.strip}>
      {players.slice(0, 3).map(({ avatar_url: avatar }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: players may have no id
        <span key={index} className={styles.player} style={{ marginLeft: index && scaledLength(-overlap) }}>
          <GroupMemberAvatar
            avatarUrl={typeof avatar === 'string' ? avatar : ''}
            width={size}
            height={size}
            radius={size / 2}
          />
        </span>
      ))}
    </div>
  )
}
