import { runInAction, when } from 'mobx'
import { locator } from '../core/ServiceLocator'
import type { GroupChat } from '../model/group/GroupChat'
import type { ImGroupId } from '../model/group/ids'
import { ImError, ImErrorCode } from '../platform/im/ImClient'
import { AgoraLogic } from './AgoraLogic'

const connectTimeout = 15_000
const retryDelay = 300

/**
 * A group of which the user has just become a member, with its name. The messaging service may learn of it a little
 * later than the back end, and after a start the connection may still be on its way. Undefined when the service goes on
 * saying that there is no such group for the user.
 */
export async function fetchNewGroup(imGroupId: ImGroupId): Promise<GroupChat | undefined> {
  const agora = locator.maybeFind(AgoraLogic)
  // The session has ended while the back end was asked.
  if (!agora) return undefined
  const group = agora.getGroup(imGroupId)
  await when(() => agora.isLoggedIn, { timeout: connectTimeout }).catch(() => {})
  let isUnknown = false
  for (const wait of [0, retryDelay, 2 * retryDelay, 4 * retryDelay]) {
    await new Promise((resolve) => setTimeout(resolve, wait))
    try {
      const fetched = await agora.client.fetchGroup(imGroupId)
      runInAction(() => group.updateFromImGroup(fetched))
      return group
    } catch (error) {
      // The next attempt may find it. Out of reach, the conversation opens without a name.
      isUnknown = error instanceof ImError && error.code === ImErrorCode.unknownGroup
    }
  }
  return isUnknown ? undefined : group
}
