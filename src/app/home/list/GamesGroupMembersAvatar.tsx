import { units } from '../../../ui/look/units'
import { NetworkImage } from '../../../ui/widgets/images/NetworkImage'
import { Spinner } from '../../../ui/widgets/Spinner'
import styles from './GamesGroupMembersAvatar.module.css'

const size = 14
const overlap = 4

/** The first three players of a game, side by side below its picture. */
export function GamesGroupMembersAvatar({ players }: { players: readonly Record<string, unknown>[] }) {
  if (players.length === 0) return null
  return (
    <div className={styles.strip}>
      {players.slice(0, 3).map(({ avatar_url: avatar }, index) => (
        <span
          // biome-ignore lint/suspicious/noArrayIndexKey: their place is all that is known of them
          key={index}
          className={styles.player}
          style={{ width: units(size), height: units(size), marginLeft: index && units(-overlap) }}
        >
          <NetworkImage
            url={typeof avatar === 'string' ? avatar : ''}
            placeholder={<Spinner size={7} color="#757575" />}
            errorView={<Person />}
          />
        </span>
      ))}
    </div>
  )
}

const Person = () => (
  <svg viewBox="0 0 14 14" aria-hidden>
    <circle cx="7" cy="5" r="2" />
    <path d="M3.4 11a3.6 3.6 0 0 1 7.2 0z" />
  </svg>
)
