import { observer } from 'mobx-react-lite'
import { S } from '../l10n/S'
import { PictureIcon } from '../ui/widgets/PictureIcon'
import { TapHigh } from '../ui/widgets/TapHigh'
import type { GroupVoice } from './GroupVoice'
import styles from './VoiceCallBanner.module.css'

/** Over a conversation whose members are talking without the user. */
export const VoiceCallBanner = observer(function VoiceCallBanner({
  voice,
  onJoin,
}: {
  voice: GroupVoice
  onJoin: () => void
}) {
  if (!voice.canJoin) return null
  return (
    <section className={styles.banner}>
      <PictureIcon name="icon_phone_alert" size={28} />
      <p>{S.current.xMembersInVoice(voice.memberCount)}</p>
      <TapHigh className={styles.join} onTap={onJoin}>
        {S.current.join}
      </TapHigh>
    </section>
  )
})
