import { observer } from 'mobx-react-lite'
import { currentUserId } from '../../core/currentUserId'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { GameMembersInfo } from '../../model/game/GameCardInfo'
import type { GroupUserBean } from '../../model/person/GroupUserBean'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import { gameSound } from '../GameSound'
import { playerOnlineSheet } from '../pages'
import type { GameRoom } from './GameRoom'
import styles from './GameTopBar.module.css'

/** What is played, by whom, and how loud. */
export const GameTopBar = observer(function GameTopBar({ room }: { room: GameRoom }) {
  const { conversation, gameState, isGameLive, title } = room
  const players = gameState === 'notStarted' ? [] : (conversation?.group.humanMembers ?? [])
  // The group itself names them before the back end does.
  const shown = players.length > 0 ? players : (conversation?.group.players ?? []).map(memberFromPlayer)
  const showPlayers = () => {
    conversation?.composer.dismiss()
    void conversation?.controller.members.getGroupMembers()
    if (shown.length === 0) return
    const onInvite = () => room.invite(AnalyticEvent.gameInviteFromPlayerList)
    const maxMember = room.game.gameMaxMember ?? 0
    void playerOnlineSheet.open({ members: shown, maxMember, onInvite })
  }
  return (
    <header className={styles.bar}>
      <button
        type="button"
        className={styles.action}
        aria-label={S.current.back}
        onClick={() => room.leave()}
      >
        <SvgIcon name="icon_back" size={28} />
      </button>
      <div className={styles.title}>
        <h1>{title}</h1>
        {gameState !== 'notStarted' && <PlayersButton players={shown} onTap={showPlayers} />}
      </div>
      <button
        type="button"
        className={styles.action}
        aria-label={S.current.globalMute}
        aria-pressed={gameSound.isGlobalMuted}
        onClick={() => gameSound.setGlobalMute(!gameSound.isGlobalMuted)}
      >
        <SvgIcon name={gameSound.isGlobalMuted ? 'game_audio_no' : 'game_audio_yes'} size={24} />
      </button>
      {isGameLive && (
        <button
          type="button"
          className={styles.action}
          aria-label={S.current.settings}
          onClick={() => room.openSettings()}
        >
          <SvgIcon name="game_seting" size={24} />
        </button>
      )}
    </header>
  )
})

const memberFromPlayer = ({ user_id: id, ...player }: GameMembersInfo): GroupUserBean => ({ id, ...player })

interface PlayersButtonProps {
  players: readonly GroupUserBean[]
  onTap: () => void
}

const PlayersButton = observer(function PlayersLine({ players, onTap }: PlayersButtonProps) {
  // The user's own picture may have changed a moment ago.
  const own = locator.maybeFind(MineInfoLogic)?.avatarUrl
  return (
    <button
      type="button"
      className={styles.players}
      data-unknown={players.length === 0 || undefined}
      onClick={onTap}
    >
      {players.slice(0, 3).map(({ id, avatar_url = '' }) => (
        <GroupMemberAvatar
          key={id}
          avatarUrl={(id === currentUserId() && own) || avatar_url}
          width={16}
          height={16}
          radius={16}
        />
      ))}
      <i />
      {players.length} {S.current.players}
      <SvgIcon name="Icon_arrow" size={16} />
    </button>
  )
})
