/*
 * Chooses what a player can do at the bottom of a game. The checks run from the most urgent to the
 * most general, and the first match wins: a held push-to-talk button, suggested replies, requested
 * replies, then whatever the game's state allows. The component keeps no state of its own. It
 * reads the room and the conversation as an observer, and the buttons call back into the room,
 * whose changes then select the next view.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GroupGameInputWidget } from '../composer/GroupGameInputWidget'
import { AutoLineFontSizeText } from './AutoLineFontSizeText'
import styles from './GameBottomBar.module.css'
import type { GameConversation } from './GameConversation'
import type { GameRoom } from './GameRoom'

interface Props {
  room: GameRoom
  conversation: GameConversation
}

/** The composer, suggested replies or other actions at the bottom of a game, depending on its state. */
export const GameBottomBar = observer(function GameBottomBar({ room, conversation }: Props) {
  // Keep the push-to-talk button mounted while it's held, or releasing it would have no effect.
  if (conversation.composer.pushToTalk.isOpen)
    return <GroupGameInputWidget composer={conversation.composer} />
  // Both kinds of replies are checked before the game's state, so they take the composer's place
  // even while the game is in progress.
  if (room.replySuggestions.showHintChips) return <PresetReplyChips room={room} />
  if (room.replySuggestions.showHelpMeReply) return <GameHelpMeReply room={room} />
  if (room.gameState === 'inProgress') return <GroupGameInputWidget composer={conversation.composer} />
  if (room.gameState === 'finished') return <GameEndActions room={room} />
  // While a game hasn't started, a player sees the waiting text, but somebody with another
  // identity sees nothing here.
  const isWaitingForHost = room.gameState === 'notStarted' && room.gameIdentity === 'player'
  if (!isWaitingForHost) return null
  return (
    <p className={styles.waiting}>
      <SvgIcon name="game_time" size={24} />
      {S.current.waitingForTheGameToBegin}
    </p>
  )
})

/** Replies suggested by the narrator. */
const PresetReplyChips = observer(function PresetReplyChips({ room }: { room: GameRoom }) {
  // The text of a reply is also its React key, so the replies in a list must differ. If a preset
  // is forced, the button for typing freely is left out.
  return (
    <div className={styles.chips} data-docked>
      {room.replySuggestions.presetReplies.map((reply) => (
        <ReplyChip key={reply} text={reply} onTap={() => void room.sendReply(reply)} />
      ))}
      {!room.replySuggestions.isPresetForced && (
        <button type="button" className={styles.free} onClick={withStopPropagation(() => room.typeFreely())}>
          <SvgIcon name="game_input_icon" size={24} />
          {S.current.typeFreely}
        </button>
      )}
    </div>
  )
})

const placeholders = [0, 1, 2]

const GameHelpMeReply = observer(function GameHelpMeReply({ room }: { room: GameRoom }) {
  // An empty list means that the requested replies are still loading, so placeholders are shown
  // until they arrive.
  const replies = room.replySuggestions.helpMeReplyList
  return (
    <div className={`${styles.chips} ${styles.help}`} data-docked>
      {replies.length > 0
        ? replies.map((reply) => (
            <ReplyChip key={reply} text={reply} onTap={() => void room.sendReply(reply)} />
          ))
        : placeholders.map((index) => <span key={index} className={styles.placeholder} />)}
    </div>
  )
})

function ReplyChip({ text, onTap }: { text: string; onTap: () => void }) {
  return (
    <button type="button" className={styles.chip} data-reply onClick={withStopPropagation(onTap)}>
      <AutoLineFontSizeText text={text} />
    </button>
  )
}

const GameEndActions = observer(function GameEndActions({ room }: { room: GameRoom }) {
  // Somebody who isn't the host can only leave. Inviting and restarting are left to the host.
  if (room.gameIdentity !== 'host') {
    return (
      <div className={styles.end} data-docked>
        <button type="button" onClick={withStopPropagation(() => room.leave())}>
          {S.current.leave}
        </button>
      </div>
    )
  }
  return (
    <div className={styles.end} data-docked data-host>
      <button type="button" onClick={withStopPropagation(() => room.openSettings('share'))}>
        {S.current.invite}
      </button>
      <button type="button" onClick={withStopPropagation(() => void room.restart())}>
        {S.current.beginAgain}
      </button>
    </div>
  )
})

/** Keeps taps from reaching the game, which would close whatever the button has just opened. */
const withStopPropagation = (action: () => void) => (event: { stopPropagation(): void }) => {
  event.stopPropagation()
  action()
}
