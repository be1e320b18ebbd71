import { when } from 'mobx'
import type { ComponentType } from 'react'
import { GroupChatMessagePage } from '../../chat/GroupChatMessagePage'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { ImGroupId } from '../../model/group/ids'
import { GameLauncher } from '../../routes/GameLauncher'

/** Start-up timeout for the messaging client, in ms. Opening its local messages takes much less. */
const appKeyTimeout = 3000

/** Returns the chat or game page of a group, or undefined if the user has no such group on this device. */
export async function loadConversationView(imGroupId: ImGroupId): Promise<ComponentType | undefined> {
  const agora = locator.maybeFind(AgoraLogic)
  if (!agora) return undefined
  try {
    await when(() => agora.appKey !== '', { timeout: appKeyTimeout })
    await agora.getNewGroupInfo(imGroupId)
  } catch {
    return undefined
  }
  const group = agora.getGroup(imGroupId)
  if (!agora.conversationList.includes(group)) return undefined
  return group.isGame
    ? GameLauncher.loadRoomView(GameLauncher.getRoomProps(group))
    : () => <GroupChatMessagePage group={group} />
}
