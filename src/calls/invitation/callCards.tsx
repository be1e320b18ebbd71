/*
 * Draws the two cards of an incoming call: the ringing one with its buttons to answer and reject,
 * and the one that follows a rejection. Neither holds state; taps on their buttons go to the
 * `IncomingCall` or to the callback that it passes in. `IncomingCall` also puts both on the screen
 * as toasts.
 */
import { observer } from 'mobx-react-lite'
import { lomuFloatToast } from '../../core/feedback/lomuFloatToast'
import { S } from '../../l10n/S'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { GradientText } from '../../ui/widgets/text/GradientText'
import styles from './callCards.module.css'
import type { IncomingCall } from './IncomingCall'
import { SwipeToDismiss } from './SwipeToDismiss'

export const IncomingCallCard = observer(function IncomingCallCard({
  incomingCall,
}: {
  incomingCall: IncomingCall
}) {
  const { group, inviter } = incomingCall.call.origin
  // The inviter's name has a line of its own.
  const invitation = S.current.xxxInvitesYouToJoinTheXyzGroupCall('', group.name).trim()
  // A swipe doesn't reject: `minimize` keeps the call ringing behind the floating button, or ends
  // it if the user is in another call. The card still renders if the call has no inviter.
  return (
    <SwipeToDismiss onDismiss={() => incomingCall.minimize()}>
      <GroupMemberAvatar avatarUrl={inviter?.avatarUrl ?? ''} width={40} height={40} radius={20} />
      <div className={styles.texts}>
        <GradientText text={inviter?.name ?? ''} gradient="linear-gradient(90deg, #00d4fd, #a29dff)" />
        <p>{invitation}</p>
      </div>
      <TapHigh aria-label={S.current.reject} onTap={() => incomingCall.decline()}>
        <SvgIcon name="icon_phone_end" size={35} />
      </TapHigh>
      <TapHigh aria-label={S.current.answerCall} onTap={() => incomingCall.answer()}>
        <SvgIcon name="icon_iphone_accept" size={35} />
      </TapHigh>
    </SwipeToDismiss>
  )
})

/** Shown after declining a call. Lets the user explain it in the group's chat. */
export const CallDeclinedCard = observer(function CallDeclinedCard({
  onSendMessage,
}: {
  onSendMessage: () => void
}) {
  // `decline` has already called `end` by now, so a swipe only has to remove the card.
  return (
    <SwipeToDismiss onDismiss={() => lomuFloatToast.removeCustomToast()}>
      <SvgIcon name="icon_phone_cancel" size={32} />
      <p className={styles.texts}>{S.current.callDeclined}</p>
      <TapHigh className={styles.message} onTap={onSendMessage}>
        {S.current.sendMessage}
        <SvgIcon name="icon_arrow_right" size={16} />
      </TapHigh>
    </SwipeToDismiss>
  )
})
