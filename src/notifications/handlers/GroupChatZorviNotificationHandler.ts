import { loginPage } from '../../account/loginPage'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { anything, integer, mapOf, recordOf, text } from '../../core/json/Codec'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { ImGroupId } from '../../model/group/ids'
import { requestAssistantMessage } from '../../model/pushEndpoints'
import type { PushMessage } from '../../platform/notifications/PushMessage'
import { BaseNotificationHandler, parsePushData } from './BaseNotificationHandler'
import { retryTapWhenConnected } from './retryTapWhenConnected'

const Bundle = recordOf({ temp_id: anything, message_type: integer })
const signInMessageType = 2

/** Maps the ids of notices to the groups in which the assistant has written. */
const storageKey = 'assistantNotices'
const NoticeGroups = mapOf(text)
const maxStoredNotices = 20

/**
 * The assistant has something to say. Its message is posted to the user's own group when the notice arrives, or else
 * when the user taps it.
 */
export class GroupChatZorviNotificationHandler extends BaseNotificationHandler {
  private readonly groupIdRequests = new Map<string, Promise<ImGroupId | undefined>>()

  constructor(private readonly openGroup: (imGroupId: ImGroupId) => unknown) {
    super()
  }

  override handleNotificationReceived(message: PushMessage): boolean {
    if (!parsePushData(message)) return false
    void this.groupIdForNotice(message)
    return true
  }

  override async handleNotificationClick(message: PushMessage): Promise<void> {
    if (Bundle.read(parsePushData(message))?.message_type === signInMessageType) return openSignIn()
    if (!currentUserId()) return
    const isPosted = message.messageId in storedNoticeGroups()
    // Wait until the network is ready, because each request makes the assistant write, even if the response gets lost.
    if (!isPosted && !locator.maybeFind(AgoraLogic)?.isLoggedIn)
      return retryTapWhenConnected(() => this.handleNotificationClick(message))
    const isStillHere = navigator.createStillHereCheck()
    const imGroupId = await this.groupIdForNotice(message)
    if (imGroupId && isStillHere()) await this.openGroup(imGroupId)
  }

  /**
   * Returns the group with the assistant's message. Sends only one request per notice, because each makes the assistant
   * write. The app may be closed between the arrival of a notice and the tap.
   */
  private groupIdForNotice(message: PushMessage): Promise<ImGroupId | undefined> {
    const { messageId } = message
    const previousRequest =
      this.groupIdRequests.get(messageId) ?? Promise.resolve(storedNoticeGroups()[messageId])
    // Retries if the previous request failed.
    const request = previousRequest.then((imGroupId) => imGroupId ?? postToOwnGroup(message))
    this.groupIdRequests.set(messageId, request)
    return request
  }
}

const storedNoticeGroups = () => locator.find(StorageService).readRecord(storageKey, NoticeGroups) ?? {}

async function postToOwnGroup(message: PushMessage): Promise<ImGroupId | undefined> {
  const { temp_id, message_type } = Bundle.read(parsePushData(message)) ?? {}
  const userId = currentUserId()
  if (temp_id === undefined || message_type === undefined || !userId) return undefined
  const { data } = await ask(requestAssistantMessage, {
    temp_id: String(temp_id),
    user_id: userId,
    message_type,
  })
  const imGroupId = data?.group_id
  if (imGroupId) {
    // Remember the group, so that a later tap doesn't make the assistant write again.
    const latest = [...Object.entries(storedNoticeGroups()), [message.messageId, imGroupId]].slice(
      -maxStoredNotices,
    )
    locator.find(StorageService).storage.set(storageKey, JSON.stringify(Object.fromEntries(latest)))
  }
  return imGroupId
}

function openSignIn(): void {
  if (locator.find(StorageService).getLoginData().access_token) return
  if (!loginPage.isOpen) void loginPage.open()
}
