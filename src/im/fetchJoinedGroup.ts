import { runInAction, when } from 'mobx'
import { locator } from '../core/ServiceLocator'
import type { GroupChat } from '../model/group/GroupChat'
import type { ImGroupId } from '../model/group/ids'
import { ImError, ImErrorCode } from '../platform/im/ImClient'
import { AgoraLogic } from './AgoraLogic'

const connectTimeout = 15_000
const retryDelay = 300

/**
 * Fetches a group that the user has just joined. Waits for the connection after a start, and retries because the
 * messaging service may add the user a little later than the back end. Undefined if the user still isn't a member then.
 */
export async function fetchJoinedGroup(imGroupId: ImGroupId): Promise<GroupChat | undefined> {
  const agora = locator.maybeFind(AgoraLogic)
  // The user has signed out in the meantime.
  if (!agora) return undefined
  const group = agora.getGroup(imGroupId)
  await when(() => agora.isLoggedIn, { timeout: connectTimeout }).catch(() => {})
  let isUnknownGroup = false
  for (const delay of [0, retryDelay, 2 * retryDelay, 4 * retryDelay]) {
    await new Promise((resolve) => setTimeout(resolve, delay))
    try {
      const fetched = await agora.client.fetchGroup(imGroupId)
      runInAction(() => group.updateFromImGroup(fetched))
      return group
    } catch (error) {
      // Only an unknown group counts as a failure. If the service can't be reached, the conversation opens without a
      // name.
      isUnknownGroup = error instanceof ImError && error.code === ImErrorCode.unknownGroup
    }
  }
  return isUnknownGroup ? undefined : group
}
