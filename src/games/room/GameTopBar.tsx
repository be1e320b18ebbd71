/*
 * Renders the header of a game room from the state of its `GameRoom`, and sends taps back to the
 * room, the composer or the audio mixer. One list of players, chosen anew on each render, feeds
 * both the button under the title and the sheet it opens. The mute state is read from and written
 * to the shared `gameAudioMixer`, so it doesn't belong to this room.
 */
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
import { gameAudioMixer } from '../GameAudioMixer'
import { playerListSheet } from '../pages'
import type { GameRoom } from './GameRoom'
import styles from './GameTopBar.module.css'

/** Title and players of a game, and buttons to mute it and open its settings. */
export const GameTopBar = observer(function GameTopBar({ room }: { room: GameRoom }) {
  const { conversation, gameState, isGameLive, title } = room
  // Before the start, loaded members are ignored. `??` covers only a missing conversation or list;
  // an empty list is caught by the length check below.
  const players = gameState === 'notStarted' ? [] : (conversation?.group.humanMembers ?? [])
  // Until the back end has returned the members, use the players listed in the group's own data.
  const displayedPlayers =
    players.length > 0 ? players : (conversation?.group.players ?? []).map(memberFromPlayer)
  // The sheet gets the list from the latest render. The members requested here arrive later and
  // show up once the bar renders again.
  const showPlayers = () => {
    conversation?.composer.dismiss()
    void conversation?.controller.members.getGroupMembers()
    // Comes after the request, so a tap on an empty list opens nothing but still fetches the
    // members for the next tap.
    if (displayedPlayers.length === 0) return
    const onInvite = () => room.invite(AnalyticEvent.gameInviteFromPlayerList)
    const maxMember = room.game.gameMaxMember ?? 0
    void playerListSheet.open({ members: displayedPlayers, maxMember, onInvite })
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
        {gameState !== 'notStarted' && <PlayersButton players={displayedPlayers} onTap={showPlayers} />}
      </div>
      <button
        type="button"
        className={styles.action}
        aria-label={S.current.globalMute}
        aria-pressed={gameAudioMixer.isGlobalMuted}
        onClick={() => gameAudioMixer.setGlobalMute(!gameAudioMixer.isGlobalMuted)}
      >
        <SvgIcon name={gameAudioMixer.isGlobalMuted ? 'game_audio_no' : 'game_audio_yes'} size={24} />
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

/**
 * Renames `user_id` to `id` and keeps the other fields, so `{ user_id: 'u1' }` becomes `{ id: 'u1'
 * }`. It may stand below the component that uses it, because it is first called during rendering,
 * when the module has been evaluated.
 */
const memberFromPlayer = ({ user_id: id, ...player }: GameMembersInfo): GroupUserBean => ({ id, ...player })

interface PlayersButtonProps {
  players: readonly GroupUserBean[]
  onTap: () => void
}

/**
 * Shows at most three avatars but counts everybody: five players give three pictures and the
 * number 5.
 */
const PlayersButton = observer(function PlayersButton({ players, onTap }: PlayersButtonProps) {
  // The list of members may still contain the user's old avatar.
  const ownAvatarUrl = locator.maybeFind(MineInfoLogic)?.avatarUrl
  // The own avatar falls back to the one in the list when it is missing or empty. `data-unknown`
  // is `undefined` rather than `false` for a filled list, because React would write `false` into
  // the attribute, and a selector for its mere presence would still match.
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
          avatarUrl={(id === currentUserId() && ownAvatarUrl) || avatar_url}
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
