import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './GameOldVersionWidget.module.css'
import type { GameRoom } from './GameRoom'

/** Covers a game that was made by an older version, or that waits for a friend to join. */
export function GameOldVersionWidget({ room, kind }: { room: GameRoom; kind: 'oldVersion' | 'experience' }) {
  const isOldVersion = kind === 'oldVersion'
  return (
    <div className={styles.notice}>
      <SvgIcon name="icon_lock" size={64} />
      <p>
        {isOldVersion
          ? `${S.current.thisWorldBelongsToAnOlderVersion}\n${S.current.startANewGameToContinueYourJourney}`
          : S.current.waitingForYourFriendToJoinAndStartTheGame}
      </p>
      <button type="button" onClick={() => (isOldVersion ? void room.restart() : room.invite())}>
        {isOldVersion ? S.current.beginAgain : S.current.inviteToUnlock}
      </button>
    </div>
  )
}
