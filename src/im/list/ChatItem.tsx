/*
 * Draws one row of the conversation list from a ready-made `Chat`, whether that comes from live
 * state, a stored group or the placeholder. The group's type selects what is laid over the
 * picture: the players of a game, or the gender sign of a persona. The preview comes from
 * `lastedContent`, and its text gets a direction of its own beside the sender. Taps and the menu
 * are left to the caller.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { picture } from '../../ui/pictures/picture'
import { PersonaBadges } from '../../ui/widgets/persona/PersonaBadges'
import { GroupType } from '../readGroupExtension'
import type { Chat } from './Chat'
import styles from './ChatItem.module.css'
import { formatSmartDate } from './formatSmartDate'
import { GamesGroupMembersAvatar } from './GamesGroupMembersAvatar'
import { GroupAvatars } from './GroupAvatars'
import { lastedContent } from './lastedContent'
import { MessageNewTagChat } from './MessageNewTagChat'
import { GenderSign, MutedSign, PinnedSign } from './signs'

/** A conversation in the list: who it is with, what was said last, and what the user has not seen. */
export const ChatItem = observer(function ChatItem({ chat }: { chat: Chat }) {
  // A muted chat keeps its marker and its count tag, which is told of the muting; only the
  // `unread` style is withheld.
  const { name, lastMessage, unreadCount, isMentioned, isMuted, isPinned, type, players, isZorvi, traits } =
    chat
  const isGame = type === GroupType.game
  const isPersona = type === GroupType.persona
  // A mention outranks the count: with 3 unread messages the marker reads `[3 Items]`, but if the
  // user is mentioned it tells only of that. Zero unread gives an empty marker, for which no span
  // is drawn.
  const marker = isMentioned ? `[${S.current.someoneMe}]` : unreadCount ? `[${unreadCount} Items]` : ''
  const { sender, text } = lastedContent(lastMessage)
  return (
    <div className={`${styles.row} ${unreadCount > 0 && !isMuted ? styles.unread : ''}`}>
      <div className={styles.avatar}>
        <GroupAvatars
          avatars={chat.avatars}
          borderType={chat.isFemale ? 'FEMALE' : 'MALE'}
          isPersona={isPersona}
          isGame={isGame}
        />
        {isGame && <GamesGroupMembersAvatar players={players} />}
        {isPersona && <GenderSign isFemale={chat.isFemale} />}
        {unreadCount > 0 && <MessageNewTagChat count={unreadCount} isMuted={isMuted} />}
      </div>
      <div className={styles.texts}>
        <div className={styles.line}>
          <h3 className={styles.name} dir="auto">
            {name}
          </h3>
          {isZorvi && <img className={styles.tag} src={picture('zorvi_tag')} alt="" />}
          <PersonaBadges mbti={traits?.MBTI} gender={traits?.Gender} zodiac={traits?.Zodiac} />
          {isMuted && <MutedSign />}
          <time className={styles.time}>{formatSmartDate(lastMessage?.serverTime)}</time>
        </div>
        <div className={styles.line}>
          {marker && <span className={isMentioned ? styles.mention : styles.count}>{marker}</span>}
          <p className={styles.preview} dir="auto">
            {sender && <span className={styles.sender}>{sender}</span>} <span dir="auto">{text}</span>
          </p>
          {isPinned && <PinnedSign />}
        </div>
      </div>
    </div>
  )
})
