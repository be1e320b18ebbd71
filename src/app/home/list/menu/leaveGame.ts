import { eventBus } from '../../../../core/EventBus'
import { navigator } from '../../../../core/navigator/Navigator'
import { GamesGroupIdEvent } from '../../../../games/GamesGroupIdEvent'
import { groupGameLogic } from '../../../../games/GroupGameLogic'
import type { AgoraLogic } from '../../../../im/AgoraLogic'
import { S } from '../../../../l10n/S'
import type { GroupChat } from '../../../../model/group/GroupChat'
import { askToConfirm } from '../../../../ui/dialogs/askToConfirm'

/** The user gives a game up. When it can't be left, the question stays, and they may try again. */
export async function leaveGame(agora: AgoraLogic, group: GroupChat): Promise<void> {
  const { imGroupId, players, gameInfo } = group
  const isLast = players.length === 1
  const leave = async () => {
    const dialog = navigator.top!
    if (!(await groupGameLogic().quitGameGroup(imGroupId))) return
    navigator.remove(dialog)
    await agora.removeTargetMessage(imGroupId)
    if (isLast && gameInfo?.game_id) eventBus.fire(new GamesGroupIdEvent(String(gameInfo.game_id), ''))
  }
  await askToConfirm({
    content: S.current.leaveThisGame,
    confirmText: S.current.leave,
    onConfirm: () => void leave(),
  })
}
