import { ask } from '../core/api/ask'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { errorMessageFor } from '../l10n/errorMessageFor'
import { type GroupInfoModel, getGroupInfoByShareCode } from '../model/group/memberEndpoints'
import { GameLauncher } from '../routes/GameLauncher'
import { openJoinedGroup } from '../routes/openJoinedGroup'
import { GroupDisbandedDialog } from '../ui/dialogs/GroupDisbandedDialog'
import { JoinGroupLogic } from './joining/JoinGroupLogic'

/** An invitation to a group (`ordinaryShare`), a fan group (`memberShare`) or a game. */
export interface GroupInvitation {
  kind: 'ordinaryShare' | 'memberShare' | 'gameShare'
  code: string
  /** True if the code comes from a QR code and not from a link. */
  isScanned?: boolean
}

const codeTypes = { ordinaryShare: 'share_code', memberShare: 'auth_code', gameShare: 'game_code' }

const joinGroupDialog = page<{ logic: JoinGroupLogic }, GroupInfoModel>(
  '/JoinGroupDialog',
  async () => (await import('./joining/JoinGroupDialog')).JoinGroupDialog,
  { kind: 'dialog' },
)

/**
 * Opens the group of an invitation from a link, a QR code or the clipboard. Asks first if the user isn't a member yet.
 * If that fails, shows an error, or calls `onNoResponse` if no response arrived.
 */
export async function openInvitedGroup(
  invitation: GroupInvitation,
  onNoResponse?: () => void,
): Promise<void> {
  const { kind, code, isScanned } = invitation
  const isStillHere = navigator.createStillHereCheck()
  const code_type = kind === 'gameShare' && isScanned ? 'games_code' : codeTypes[kind]
  const response = await LoadingUtil.showWhile(ask(getGroupInfoByShareCode, { code, code_type }))
  if (!response.status && onNoResponse) return onNoResponse()
  if (!isStillHere()) return
  const { data: group, body } = response
  const isDisbanded = !group?.is_in_group && body?.code === 'missing'
  if (isDisbanded) return GroupDisbandedDialog.show()
  if (!group) return showFailToast(errorMessageFor(response))
  // Checked before joining, or the other players would wait for a user who isn't allowed to play.
  if (GameLauncher.showNoticeIfBlockedByTeenMode({ gameIsTeenMode: group.game_is_teen_mode })) return
  const joined = group.is_in_group
    ? group
    : await joinGroupDialog.open({ logic: new JoinGroupLogic(invitation, group) })
  if (joined) await openJoinedGroup(joined, isStillHere)
}
