import { loginPage } from '../../account/loginPage'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { anything, integer, mapOf, recordOf, text } from '../../core/json/Codec'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { ImGroupId } from '../../model/group/ids'
import { sendAssistantNotice } from '../../model/pushCalls'
import type { PushMessage } from '../../platform/notifications/PushMessage'
import { BaseNotificationHandler, bundleOf } from './BaseNotificationHandler'
import { holdTap } from './heldTap'

const Bundle = recordOf({ temp_id: anything, message_type: integer })
const invitesToSignIn = 2

/** By the id of the notice: where the assistant has written. */
const key = 'assistantNotices'
const Places = mapOf(text)
const mostPlaces = 20

/**
 * The assistant has something for the user. It is written in their own group when the notice arrives, or else when it
 * is tapped.
 */
export class GroupChatZorviNotificationHandler extends BaseNotificationHandler {
  private readonly asked = new Map<string, Promise<ImGroupId | undefined>>()

  constructor(private readonly openGroup: (imGroupId: ImGroupId) => unknown) {
    super()
  }

  override handleNotificationReceived(message: PushMessage): boolean {
    if (!bundleOf(message)) return false
    void this.groupOf(message)
    return true
  }

  override async handleNotificationClick(message: PushMessage): Promise<void> {
    if (Bundle.read(bundleOf(message))?.message_type === invitesToSignIn) return signIn()
    if (!currentUserId()) return
    const isKnown = message.messageId in places()
    // The network may still be waking up, and each request has the assistant write.
    if (!isKnown && !locator.maybeFind(AgoraLogic)?.isLoggedIn)
      return holdTap(() => this.handleNotificationClick(message))
    const isAwaited = navigator.awaitHere()
    const imGroupId = await this.groupOf(message)
    if (imGroupId && isAwaited()) await this.openGroup(imGroupId)
  }

  /** The back end is asked once for each notice, also when the app was closed between its arrival and the tap. */
  private groupOf(message: PushMessage): Promise<ImGroupId | undefined> {
    const { messageId } = message
    const before = this.asked.get(messageId) ?? Promise.resolve(places()[messageId])
    const group = before.then((known) => known ?? requestGroup(message))
    this.asked.set(messageId, group)
    return group
  }
}

const places = () => locator.find(StorageService).record(key, Places) ?? {}

async function requestGroup(message: PushMessage): Promise<ImGroupId | undefined> {
  const { temp_id, message_type } = Bundle.read(bundleOf(message)) ?? {}
  const userId = currentUserId()
  if (temp_id === undefined || message_type === undefined || !userId) return undefined
  const { answer } = await ask(sendAssistantNotice, {
    temp_id: String(temp_id),
    user_id: userId,
    message_type,
  })
  const imGroupId = answer?.group_id
  if (imGroupId) {
    const latest = [...Object.entries(places()), [message.messageId, imGroupId]].slice(-mostPlaces)
    locator.find(StorageService).storage.set(key, JSON.stringify(Object.fromEntries(latest)))
  }
  return imGroupId
}

function signIn(): void {
  if (locator.find(StorageService).getLoginData().access_token) return
  if (!loginPage.isOpen) void loginPage.open()
}
