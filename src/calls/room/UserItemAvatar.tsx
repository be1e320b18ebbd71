/*
 * Draws one call participant as a list item with a picture and a name, and adds a light image
 * while that person speaks. The assistant is told apart by comparing the member's RTC id with
 * `assistantRtcId`.
 */
import { observer } from 'mobx-react-lite'
import { assistantRtcId } from '../../model/call/rtcUsers'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import type { Member } from '../call/Member'
import styles from './UserItemAvatar.module.css'

/** A member of the call, with a glow when they start to speak. */
export const UserItemAvatar = observer(function UserItemAvatar({ member }: { member: Member }) {
  const { avatarUrl, username, isSpeaking, rtcUserId } = member
  // React leaves out an attribute whose value is undefined, whereas `false` would be written as
  // `data-speaking="false"` and still match a `[data-speaking]` selector.
  return (
    <li className={styles.member} data-speaking={isSpeaking || undefined}>
      <div className={styles.avatar}>
        {isSpeaking && <img className={styles.light} src={svgUrl('rtc_user_bg')} alt="" />}
        <GroupMemberAvatar
          avatarUrl={avatarUrl}
          isAssistant={rtcUserId === assistantRtcId}
          width={74}
          height={74}
          radius={12}
        />
      </div>
      <span className={styles.name}>{username}</span>
    </li>
  )
})
