/*
 * Renders the number of members and a join button while `canJoin` holds, and nothing otherwise.
 * Joining itself is left to the parent through `onJoin`. As an observer, it comes and goes with
 * the observables it reads.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../l10n/S'
import { SvgIcon } from '../ui/widgets/SvgIcon'
import { TapHigh } from '../ui/widgets/TapHigh'
import type { GroupCallStatus } from './GroupCallStatus'
import styles from './VoiceCallBanner.module.css'

/** Shown above a group's chat while other members are in a call. */
export const VoiceCallBanner = observer(function VoiceCallBanner({
  groupCallStatus,
  onJoin,
}: {
  groupCallStatus: GroupCallStatus
  onJoin: () => void
}) {
  if (!groupCallStatus.canJoin) return null
  return (
    <section className={styles.banner}>
      <SvgIcon name="icon_phone_alert" size={28} />
      <p>{S.current.xMembersInVoice(groupCallStatus.memberCount)}</p>
      <TapHigh className={styles.join} onTap={onJoin}>
        {S.current.join}
      </TapHigh>
    </section>
  )
})
