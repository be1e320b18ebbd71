/*
 * Shows the card of a game in a conversation, with its cover, a few players and a label that
 * invites to join or says that the game has ended. The card times presses itself: the start is
 * kept in a ref, and a click handler in the capture phase stops a click that took too long before
 * it reaches the cover. A click that gets through leads to joinGame, which reports the tap and
 * hands the game to GameLauncher.
 */
import { observer } from 'mobx-react-lite'
import { useRef } from 'react'
import { AnalyticsManager } from '../../../core/AnalyticsManager'
import { formatShort } from '../../../core/format/formatShort'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import type { GameCardInfo } from '../../../model/game/GameCardInfo'
import { gameStateFromStatus } from '../../../model/game/gameStates'
import type { ImGroupId } from '../../../model/group/ids'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import { GameLauncher } from '../../../routes/GameLauncher'
import { GroupMemberAvatar } from '../../../ui/widgets/images/GroupMemberAvatar'
import { ShimmerCacheNetworkImage } from '../../../ui/widgets/images/ShimmerCacheNetworkImage'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import styles from './GameInnerItem.module.css'

/** Longer presses on the card do nothing, in ms. The message menu opens if the user presses next to the card. */
const maxTapDuration = 420

/** Card of a running game, which the other members can join. */
export const GameInnerItem = observer(function GameInnerItem({ message }: BubbleProps) {
  const { group } = useConversation()
  const pressedAt = useRef<number>(undefined)
  const card = message.game_info
  // The hooks must stay above this return, so that they run in the same order whether or not the
  // message has a card.
  if (!card) return null
  const { game, game_members_info: players = [], game_member_count: count = 1, game_status: status } = card
  // A card without a status counts as running.
  const isOver = status !== undefined && gameStateFromStatus(status) === 'finished'
  return (
    <div
      className={styles.card}
      onPointerDown={(event) => {
        // Keeps the press from the handlers of the elements around the card, such as the long
        // press that opens the message menu.
        event.stopPropagation()
        pressedAt.current = event.timeStamp
      }}
      onPointerCancel={() => {
        // A cancelled press, such as one that turns into scrolling, isn't followed by a click that
        // would clear the time.
        pressedAt.current = undefined
      }}
      onClickCapture={(event) => {
        // Screen readers click without a pointer event.
        const { timeStamp: now } = event
        // Without a stored start the duration is 0, which counts as a tap. A press from 7000 to
        // 7450 lasts 450 ms and is stopped.
        const pressDuration = now - (pressedAt.current ?? now)
        if (pressDuration > maxTapDuration) event.stopPropagation()
        // Cleared after each click, or a later click by keyboard would be measured from an old
        // press.
        pressedAt.current = undefined
      }}
    >
      <h3>{game?.gameName ?? S.current.game}</h3>
      <p>{game?.gameIntro ?? S.current.game}</p>
      <TapHigh
        className={styles.cover}
        data-withheld={GameLauncher.isBlockedByTeenMode(game) || undefined}
        aria-label={isOver ? S.current.ended : S.current.joinNow}
        onTap={() => void (message.imMessageId && joinGame(card, group.imGroupId))}
      >
        <ShimmerCacheNetworkImage url={game?.gameShareImage ?? ''} width={249} height={129} />
        <span className={styles.players}>
          {players.slice(0, 3).map(({ user_id, avatar_url = '' }) => (
            <GroupMemberAvatar key={user_id} avatarUrl={avatar_url} width={18} height={18} radius={18} />
          ))}
          <i />
          {count} {S.current.players}
        </span>
        <span className={styles.active}>
          <SvgIcon name="ic_game_fire" size={14} />
          {formatShort(game?.gameActiveValue ?? 0)}
        </span>
        <span className={styles.join} data-over={isOver || undefined}>
          {isOver ? S.current.ended : S.current.joinNow}
        </span>
      </TapHigh>
    </div>
  )
})

async function joinGame(card: GameCardInfo, parentGroupId: ImGroupId): Promise<void> {
  const { game, game_status: status, game_sub_group_id: id, game_sub_agora_group_id: groupId = '' } = card
  // The tap is recorded before the ID is checked, so it counts even if there is nothing to join.
  // Without a registered AnalyticsManager the step is skipped.
  locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.gameFromTazuriShare, { game_id: game?.gameId })
  if (id) await GameLauncher.join({ game, groupId, parentGroupId, status, joinTarget: { group_id: id } })
}
