/*
 * Draws one row of the chat list from a `GroupChat`: the avatar with its badges, then a line with
 * the name and time, then a line with the latest message. It keeps no state of its own. Whatever
 * it shows is derived from the group during rendering, so the row follows changes to the group's
 * observable fields.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import type { GroupChat } from '../../../model/group/GroupChat'
import { GroupType } from '../../../model/group/GroupExtension'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { PersonaBadges } from '../../../ui/widgets/PersonaBadges'
import { isolateMentions } from '../../../ui/widgets/text/isolateMentions'
import styles from './ChatItem.module.css'
import { formatTimeOrDate } from './formatTimeOrDate'
import { GamesGroupMembersAvatar } from './GamesGroupMembersAvatar'
import { GroupAvatars } from './GroupAvatars'
import { lastedContent } from './lastedContent'
import { MessageNewTagChat } from './MessageNewTagChat'
import { GenderBadge, MutedIcon, PinnedIcon } from './statusIcons'

/** A chat in the list, with its latest message and unread count. */
export const ChatItem = observer(function ChatItem({ group }: { group: GroupChat }) {
  // These reads have to happen inside the observer, since MobX subscribes the row only to what is
  // read while it renders.
  const { name, lastMessage, unreadCount, hasUnreadMention, isMuted, isPinned, isGame, isZorviGroup } = group
  const isPersona = group.type === GroupType.persona
  // A missing or different value counts as male, for the border as well as for the badge. Both
  // matter only for personas.
  const isFemale = group.personaInfo?.sex === 'Female'
  const traits = isZorviGroup ? group.zorviPersona?.dataKey : undefined
  // A mention takes precedence over the count: three unread messages give "[3 Items]", but if one
  // mentions the user, only the mention is shown. With none unread the marker is empty and its
  // element is left out. Muting removes the row's unread style but not this marker.
  const marker = hasUnreadMention ? `[${S.current.someoneMe}]` : unreadCount ? `[${unreadCount} Items]` : ''
  const { sender, text } = lastedContent(lastMessage)
  return (
    <div className={`${styles.row} ${unreadCount > 0 && !isMuted ? styles.unread : ''}`}>
      <div className={styles.avatar}>
        <GroupAvatars
          avatars={group.avatars}
          borderType={isFemale ? 'FEMALE' : 'MALE'}
          isPersona={isPersona}
          isGame={isGame}
        />
        {isGame && <GamesGroupMembersAvatar players={group.players} />}
        {isPersona && <GenderBadge isFemale={isFemale} />}
        {unreadCount > 0 && <MessageNewTagChat count={unreadCount} isMuted={isMuted} />}
      </div>
      <div className={styles.texts}>
        <div className={styles.line}>
          <h3 className={styles.name} dir="auto">
            {name}
          </h3>
          {isZorviGroup && <img className={styles.tag} src={svgUrl('zorvi_tag')} alt="" />}
          <PersonaBadges mbti={traits?.MBTI} gender={traits?.Gender} zodiac={traits?.Zodiac} />
          {isMuted && <MutedIcon />}
          <time className={styles.time}>{formatTimeOrDate(lastMessage?.serverTime)}</time>
        </div>
        <div className={styles.line}>
          {marker && <span className={hasUnreadMention ? styles.mention : styles.count}>{marker}</span>}
          <p className={styles.preview} dir="auto">
            {sender && <span>{sender}</span>} <span dir="auto">{isolateMentions(text)}</span>
          </p>
          {isPinned && <PinnedIcon />}
        </div>
      </div>
    </div>
  )
})
