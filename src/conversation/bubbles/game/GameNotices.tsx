import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { GameUtil } from '../../../routes/GameUtil'
import { picture } from '../../../ui/pictures/picture'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { useFirstPrice } from '../../../user/plan/useFirstPrice'
import { type GameInviteAction, useConversation } from '../../Conversation'
import type { BodyProps } from '../frame/BodyProps'
import { GroupChatSystemItem } from '../GroupChatSystemItem'
import styles from './GameNotices.module.css'

/** Friends would open new ways in the story. */
export const GameInviteItem = observer(function GameInviteItem({ message }: BodyProps) {
  const { controller, game } = useConversation()
  const newest = controller.messageList.find((other) => other.notification_type === 'invite_message')
  if (newest && newest.key !== message.key) return null
  return (
    <Question
      title={S.current.newPathsAwait}
      text={S.current.inviteFriendsToUnlockExclusiveMultiplayerStorylinesAndUnexpectedOutcomes}
      no={S.current.continueAlone}
      yes={S.current.inviteFriends}
      action="invite"
      onChoose={(action) => game?.choose(action, message)}
    />
  )
})

/** The films of the story could show the user. */
export const GameCharacterItem = observer(function GameCharacterItem({ message }: BodyProps) {
  const { game } = useConversation()
  return (
    <Question
      title={S.current.createCharacter}
      text={S.current.uploadACustomAvatarToAppearInTheGamesStoryVideos}
      no={S.current.cancel}
      yes={S.current.create}
      action="createCharacter"
      onChoose={(action) => game?.choose(action, message)}
    />
  )
})

interface QuestionProps {
  title: string
  text: string
  no: string
  yes: string
  action: GameInviteAction
  onChoose: (action: GameInviteAction) => void
}

function Question({ title, text, no, yes, action, onChoose }: QuestionProps) {
  return (
    <section className={styles.card}>
      <h2>{title}</h2>
      <p>{text}</p>
      <div className={styles.choice}>
        <button type="button" onClick={() => onChoose('continueAlone')}>
          {no}
        </button>
        <button type="button" onClick={() => onChoose(action)}>
          {yes}
        </button>
      </div>
    </section>
  )
}

/** The story goes on without films until there are credits again. */
export const GameLockItem = observer(function GameLockItem(_: BodyProps) {
  const price = useFirstPrice()
  return (
    <section className={`${styles.card} ${styles.lock}`}>
      <p>{S.current.theVideoPausesHereForNow}</p>
      <p>{S.current.youCanKeepPlayingAndChattingWithoutVideosFreeCreditsWillRefreshTomorrow}</p>
      <div style={{ backgroundImage: `url(${picture('game_lock_bg')})` }}>
        <button type="button" onClick={() => void GameUtil.navigateByCode('insufficient_grade', 'game')}>
          {S.current.goPremium}
          {price && ` · ${price}`}
        </button>
      </div>
    </section>
  )
})

/** Who comes and goes, and whatever else there is to say beside the story. */
export const GameSystemItem = observer(function GameSystemItem({ message }: BodyProps) {
  const { notification_type: notice, translation } = message
  const { key, variables = {} } = translation ?? {}
  if (notice === 'game_aigc_generated_start')
    return <JoinPill notice={S.current.generatingScenesForTheStory} />
  const isAboutPlayer = notice === 'add_members_self' || notice === 'quit_group'
  if (!isAboutPlayer || (key !== 'add_members_self' && key !== 'quit_game_group')) {
    return <GroupChatSystemItem message={message} />
  }
  const { username, user_name, user_avatar_url } = variables as Record<string, string | undefined>
  return (
    <JoinPill
      name={username ?? user_name ?? ''}
      avatarUrl={user_avatar_url ?? ''}
      notice={key === 'quit_game_group' ? S.current.leftTheGame : S.current.joinedTheGame}
    />
  )
})

function JoinPill({ name, avatarUrl = '', notice }: { name?: string; avatarUrl?: string; notice: string }) {
  return (
    <div className={styles.pill}>
      {name !== undefined && <GroupMemberAvatar avatarUrl={avatarUrl} width={24} height={24} radius={24} />}
      <span>
        {name !== undefined && <b>{name} </b>}
        {notice}
      </span>
    </div>
  )
}
