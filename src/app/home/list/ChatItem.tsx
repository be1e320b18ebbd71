import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import type { GroupChat } from '../../../model/group/GroupChat'
import { GroupType } from '../../../model/group/GroupExtension'
import { picture } from '../../../ui/pictures/picture'
import { PersonaBadges } from '../../../ui/widgets/PersonaBadges'
import { mentionsApart } from '../../../ui/widgets/text/mentionsApart'
import styles from './ChatItem.module.css'
import { GamesGroupMembersAvatar } from './GamesGroupMembersAvatar'
import { GroupAvatars } from './GroupAvatars'
import { lastedContent } from './lastedContent'
import { MessageNewTagChat } from './MessageNewTagChat'
import { shortDate } from './shortDate'
import { GenderSign, MutedSign, PinnedSign } from './signs'

/** A conversation in the list: who it is with, what was said last, and what the user has not seen. */
export const ChatItem = observer(function ChatItem({ group }: { group: GroupChat }) {
  const { name, lastMessage, unreadCount, isMentioned, isMuted, isPinned, isGame, isZorvi } = group
  const isPersona = group.type === GroupType.persona
  const isFemale = group.personaInfo?.sex === 'Female'
  const traits = isZorvi ? group.zorviPersona?.dataKey : undefined
  const marker = isMentioned ? `[${S.current.someoneMe}]` : unreadCount ? `[${unreadCount} Items]` : ''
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
        {isPersona && <GenderSign isFemale={isFemale} />}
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
          <time className={styles.time}>{shortDate(lastMessage?.serverTime)}</time>
        </div>
        <div className={styles.line}>
          {marker && <span className={isMentioned ? styles.mention : styles.count}>{marker}</span>}
          <p className={styles.preview} dir="auto">
            {sender && <span>{sender}</span>} <span dir="auto">{mentionsApart(text)}</span>
          </p>
          {isPinned && <PinnedSign />}
        </div>
      </div>
    </div>
  )
})
