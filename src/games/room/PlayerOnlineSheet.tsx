/*
 * Shows who takes part in a game as a bottom sheet, with a count, one row for each member and an
 * invite button. The row of the signed-in user is the exception: its avatar can be tapped to pick
 * a new picture, which goes to the profile logic from the locator. The list and the inviting
 * itself come from the opener through props, so the sheet keeps no state of its own.
 */
import { observer } from 'mobx-react-lite'
import { currentUserId } from '../../core/currentUserId'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { vibration } from '../../platform/vibration/vibration'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import { PhotoUtils } from '../../ui/media/PhotoUtils'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import type { PlayerOnlineSheetProps } from '../pages'
import styles from './PlayerOnlineSheet.module.css'

export const PlayerOnlineSheet = observer(function PlayerOnlineSheet({
  members,
  maxMember,
  onInvite,
}: PlayerOnlineSheetProps) {
  // The sheet pops itself before onInvite runs; the other way round, pop would remove whatever
  // onInvite had put on top.
  const invite = () => {
    vibration.vibrate(40)
    navigator.pop()
    onInvite()
  }
  // Names fall through on empty strings too: a remark name of "" gives way to the nickname, and
  // then to the username.
  return (
    <BottomSheet closesOnFlick>
      <div className={styles.players}>
        <h2>
          {S.current.players} {members.length}/{maxMember}
        </h2>
        <ul>
          {members.map(({ id, avatar_url = '', remark_name, usernick, username }) => (
            <li key={id}>
              {id === currentUserId() ? (
                <OwnAvatar avatarUrl={avatar_url} />
              ) : (
                <GroupMemberAvatar avatarUrl={avatar_url} width={32} height={32} radius={32} />
              )}
              <span>{remark_name || usernick || username}</span>
            </li>
          ))}
        </ul>
        <button type="button" onClick={invite}>
          {S.current.inviteFriends}
        </button>
      </div>
    </BottomSheet>
  )
})

/** Lets the user change their avatar. */
const OwnAvatar = observer(function OwnAvatar({ avatarUrl }: { avatarUrl: string }) {
  const profile = locator.put(MineInfoLogic, () => new MineInfoLogic())
  // If no path comes back, the first element is undefined and the avatar stays as it is.
  const change = () =>
    PhotoUtils.openAlbumAndCamera(([path]) => path !== undefined && void profile.setUserAvatar(path))
  // The profile's avatar wins over the one from the member list, which fills in while the profile
  // has none.
  return (
    <TapHigh className={styles.own} aria-label={S.current.edit} onTap={() => void change()}>
      <GroupMemberAvatar
        avatarUrl={profile.userInfoModel.avatarUrl || avatarUrl}
        width={32}
        height={32}
        radius={32}
      />
      <SvgIcon name="avatar_edit_bg_purple" size={16} className={styles.badge} />
    </TapHigh>
  )
})
