/*
 * Renders the notices that stand between the messages of a game conversation: cards that offer a
 * choice, a card about paused videos, and pills about players. The two choice cards share one
 * layout and pass the chosen action, together with their message, to the game of the conversation;
 * without a game, a tap does nothing. Notices that match none of the game's own cases fall through
 * to the ordinary system item of group chats.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { GameUtil } from '../../../routes/GameUtil'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { useCheapestPlanPrice } from '../../../user/plan/useCheapestPlanPrice'
import { type GameInviteAction, useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { GroupChatSystemItem } from '../GroupChatSystemItem'
import styles from './GameNotices.module.css'

/** Suggests inviting friends, which unlocks new storylines. Only the newest suggestion is visible. */
export const GameInviteItem = observer(function GameInviteItem({ message }: BubbleProps) {
  const { controller, game } = useConversation()
  // `find` stops at the first match, so this relies on the message list holding newer messages
  // before older ones.
  const newestInvitation = controller.messageList.find(
    (other) => other.notification_type === 'invite_message',
  )
  // Messages are compared by key. With two invitations in the list, the older one renders nothing;
  // if the list holds no invitation at all, this one is still shown.
  if (newestInvitation && newestInvitation.key !== message.key) return null
  return (
    <ChoiceCard
      title={S.current.newPathsAwait}
      text={S.current.inviteFriendsToUnlockExclusiveMultiplayerStorylinesAndUnexpectedOutcomes}
      declineLabel={S.current.continueAlone}
      acceptLabel={S.current.inviteFriends}
      acceptAction="invite"
      onSelect={(action) => game?.handleInviteAction(action, message)}
    />
  )
})

/** Suggests creating a character, so that the user appears in the videos of the story. */
export const GameCharacterItem = observer(function GameCharacterItem({ message }: BubbleProps) {
  const { game } = useConversation()
  return (
    <ChoiceCard
      title={S.current.createCharacter}
      text={S.current.uploadACustomAvatarToAppearInTheGamesStoryVideos}
      declineLabel={S.current.cancel}
      acceptLabel={S.current.create}
      acceptAction="createCharacter"
      onSelect={(action) => game?.handleInviteAction(action, message)}
    />
  )
})

interface ChoiceCardProps {
  title: string
  text: string
  declineLabel: string
  acceptLabel: string
  acceptAction: GameInviteAction
  onSelect: (action: GameInviteAction) => void
}

/**
 * The first button reports 'continueAlone' whatever its label says, so "cancel" on the character
 * card sends the same action as declining an invitation. Only the accepting action differs between
 * the cards.
 */
function ChoiceCard({ title, text, declineLabel, acceptLabel, acceptAction, onSelect }: ChoiceCardProps) {
  return (
    <section className={styles.card}>
      <h2>{title}</h2>
      <p>{text}</p>
      <div className={styles.choice}>
        <button type="button" onClick={() => onSelect('continueAlone')}>
          {declineLabel}
        </button>
        <button type="button" onClick={() => onSelect(acceptAction)}>
          {acceptLabel}
        </button>
      </div>
    </section>
  )
}

/** Says that the story continues without videos until there are new credits. */
export const GameLockItem = observer(function GameLockItem(_: BubbleProps) {
  // As long as there is no price, the button shows its label alone, without the separating dot.
  const price = useCheapestPlanPrice()
  return (
    <section className={`${styles.card} ${styles.lock}`}>
      <p>{S.current.theVideoPausesHereForNow}</p>
      <p>{S.current.youCanKeepPlayingAndChattingWithoutVideosFreeCreditsWillRefreshTomorrow}</p>
      <div style={{ backgroundImage: `url(${svgUrl('game_lock_bg')})` }}>
        <button type="button" onClick={() => void GameUtil.navigateByCode('insufficient_grade', 'game')}>
          {S.current.goPremium}
          {price && ` · ${price}`}
        </button>
      </div>
    </section>
  )
})

/** Notices about players who join or leave, and all others that aren't part of the story. */
export const GameSystemItem = observer(function GameSystemItem({ message }: BubbleProps) {
  const { notification_type: notice, translation } = message
  const { key, variables = {} } = translation ?? {}
  // This notice concerns no single player, so no name is passed and the pill leaves out the
  // avatar.
  if (notice === 'game_aigc_generated_start')
    return <PlayerNotice notice={S.current.generatingScenesForTheStory} />
  // The notice type and the translation key must both fit, and their spellings differ for leaving:
  // type 'quit_group' goes with key 'quit_game_group'. A notice of type 'quit_group' with any
  // other key than the two below is left to GroupChatSystemItem, as is one without a translation.
  const isMemberNotice = notice === 'add_members_self' || notice === 'quit_group'
  const hasJoined = key === 'add_members_self'
  const hasLeft = key === 'quit_game_group'
  if (!isMemberNotice || !(hasJoined || hasLeft)) return <GroupChatSystemItem message={message} />
  // The name may come under either spelling, and `username` wins. The cast isn't checked at
  // runtime.
  const { username, user_name, user_avatar_url } = variables as Record<string, string | undefined>
  return (
    <PlayerNotice
      name={username ?? user_name ?? ''}
      avatarUrl={user_avatar_url ?? ''}
      notice={hasLeft ? S.current.leftTheGame : S.current.joinedTheGame}
    />
  )
})

function PlayerNotice({
  name,
  avatarUrl = '',
  notice,
}: {
  /**
   * Undefined and empty differ here: without a name, neither avatar nor name is rendered, whereas
   * an empty string, which GameSystemItem passes for an unknown player, keeps the avatar.
   */
  name?: string
  avatarUrl?: string
  notice: string
}) {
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
