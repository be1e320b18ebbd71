import { ask } from '../core/api/ask'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { errorMessageFor } from '../l10n/errorMessageFor'
import { type GroupInfoModel, getGroupInfoByShareCode } from '../model/group/memberCalls'
import { GameLauncher } from '../routes/GameLauncher'
import { openJoinedGroup } from '../routes/openJoinedGroup'
import { GroupDisbandedDialog } from '../ui/dialogs/GroupDisbandedDialog'
import { JoinGroupLogic } from './joining/JoinGroupLogic'

/** What a code leads to: a group, the group of somebody's fans, or a game. */
export interface InvitationCode {
  kind: 'ordinaryShare' | 'memberShare' | 'gameShare'
  code: string
  /** The code was read from a picture, and not from a link. */
  isScanned?: boolean
}

const codeTypes = { ordinaryShare: 'share_code', memberShare: 'auth_code', gameShare: 'game_code' }

const joinGroupDialog = page<{ joining: JoinGroupLogic }, GroupInfoModel>(
  '/JoinGroupDialog',
  async () => (await import('./joining/JoinGroupDialog')).JoinGroupDialog,
  { kind: 'dialog' },
)

/**
 * Leads the user into the group whose code was found in a link, in a picture or on the clipboard. A member comes there
 * at once, others are asked first. What leads nowhere says why, or calls `whenLost` when no answer came at all.
 */
export async function openInvitation(invitation: InvitationCode, whenLost?: () => void): Promise<void> {
  const { kind, code, isScanned } = invitation
  const isAwaited = navigator.createStillHereCheck()
  const code_type = kind === 'gameShare' && isScanned ? 'games_code' : codeTypes[kind]
  const reply = await LoadingUtil.showWhile(ask(getGroupInfoByShareCode, { code, code_type }))
  if (!reply.status && whenLost) return whenLost()
  if (!isAwaited()) return
  const { data: group, body } = reply
  if (!group?.is_in_group && body?.code === 'missing') return GroupDisbandedDialog.show()
  if (!group) return showFailToast(errorMessageFor(reply))
  // The others would wait for somebody who may not play.
  if (GameLauncher.showTeenModeBlock({ gameIsTeenMode: group.game_is_teen_mode })) return
  const joined = group.is_in_group
    ? group
    : await joinGroupDialog.open({ joining: new JoinGroupLogic(invitation, group) })
  if (joined) await openJoinedGroup(joined, isAwaited)
}
