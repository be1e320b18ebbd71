import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './GameOldVersionWidget.module.css'
import type { GameRoom } from './GameRoom'

/** The game can't go on as it is. */
export function GameOldVersionWidget({ room, kind }: { room: GameRoom; kind: 'oldVersion' | 'experience' }) {
  const isOld = kind === 'oldVersion'
  return (
    <div className={styles.notice}>
      <SvgIcon name="icon_lock" size={64} />
      <p>
        {isOld
          ? `${S.current.thisWorldBelongsToAnOlderVersion}\n${S.current.startANewGameToContinueYourJourney}`
          : S.current.waitingForYourFriendToJoinAndStartTheGame}
      </p>
      <button type="button" onClick={() => (isOld ? void room.restart() : room.invite())}>
        {isOld ? S.current.beginAgain : S.current.inviteToUnlock}
      </button>
    </div>
  )
}
