import { ask } from '../../../../core/api/ask'
import { showFailToast } from '../../../../core/feedback/toastUtil'
import { navigator } from '../../../../core/navigator/Navigator'
import type { AgoraLogic } from '../../../../im/AgoraLogic'
import { soloGames } from '../../../../im/SoloGames'
import { errorMessageFor } from '../../../../l10n/errorMessageFor'
import { S } from '../../../../l10n/S'
import { leaveGameGroup } from '../../../../model/game/gameEndpoints'
import type { GroupChat } from '../../../../model/group/GroupChat'
import { askToConfirm } from '../../../../ui/dialogs/askToConfirm'

/** Leaves a game after a confirmation. If the request fails, the dialog stays open for another try. */
export async function leaveGame(agora: AgoraLogic, { imGroupId }: GroupChat): Promise<void> {
  const leave = async () => {
    const dialog = navigator.top!
    const { data, ...response } = await ask(leaveGameGroup, { third_chat_group_id: imGroupId })
    if (!data?.success) return showFailToast(errorMessageFor(response))
    // Before the dialog closes, because the user may tap the game's card right after that.
    soloGames().forgetGroup(imGroupId)
    navigator.remove(dialog)
    await agora.removeTargetMessage(imGroupId)
  }
  await askToConfirm({
    content: S.current.leaveThisGame,
    confirmText: S.current.leave,
    onConfirmKeepOpen: () => void leave(),
  })
}
