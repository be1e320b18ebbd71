import { compareStructural, makeObservable, observable, reaction, runInAction } from 'mobx'
import { currentUserId } from '../core/currentUserId'
import { eventBus } from '../core/EventBus'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { GroupNotificationInitEvent } from '../core/events/GroupNotificationInitEvent'
import { MessageRecalled } from '../core/events/MessageRecalled'
import { MessageUpdated } from '../core/events/MessageUpdated'
import { isOnline, NetworkStatusEvent } from '../core/events/NetworkStatusEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import { signOut } from '../core/signOut'
import { S } from '../l10n/S'
import { GameCardMessageEvent } from '../model/game/GameCardMessageEvent'
import type { ImGroupId } from '../model/group/ids'
import { GroupMessaging } from '../model/message/GroupMessaging'
import { parseMessage } from '../model/message/parseMessage'
import { type ImClient, ImErrorCode, type ImHandlers, type ImMessage } from '../platform/im/ImClient'
import { messagingClient } from '../platform/im/messagingClient'
import type { AgoraStatus } from './AgoraStatus'
import { GroupCacheWriter } from './cache/GroupCacheWriter'
import { getIsarData } from './cache/isarGroups'
import { createZorviGroup } from './connection/createZorviGroup'
import { GroupEventHandler } from './connection/GroupEventHandler'
import { groupRemovalNotices } from './connection/groupRemovalNotices'
import { ImLogin, maxRetryDelay, minRetryDelay } from './connection/ImLogin'
import { ImGroupMessaging } from './messages/ImGroupMessaging'
import { MessageReceiver } from './messages/MessageReceiver'
import { updateNotificationAfterRecall } from './messages/updateNotificationAfterRecall'
import { SyncedGroupStore } from './store/SyncedGroupStore'
import { storedChatListState } from './storedChatListState'

const conversationsPerRequest = 30

/** The signed-in user's connection to the messaging service, and their groups. */
export class AgoraLogic extends SyncedGroupStore {
  /** Empty until the messaging client has been started. */
  appKey = ''
  /** The user's id in the messaging service, which ends with their user id. */
  agoraUserId = ownImUserId()
  isLoggedIn = false
  /** Empty while the service is available, otherwise the reason why it isn't. */
  loginState: '' | 'failed' | 'RE_LOGIN' = 'failed'
  agoraStatus: AgoraStatus = 'network_not_available'
  /** True if messages can't be stored, for example because the disk is full. The client doesn't connect then. */
  hasStorageFailed = false

  private readonly login = new ImLogin(this.client, ({ userId, token }) => {
    runInAction(() => {
      this.agoraUserId = userId
    })
    locator.find(StorageService).setAgoraInfo(userId, token)
  })
  private readonly messaging = new ImGroupMessaging(this.client, () => this.loginState === '')
  private readonly groupEvents = new GroupEventHandler(this, this.messaging)
  private readonly cache = new GroupCacheWriter(this)
  private readonly receiver = new MessageReceiver(this, this.cache)
  private readonly connectedListeners = new Map<string, () => void>()
  private disposers: (() => void)[] = []
  private prefetched: { imGroupId: ImGroupId; messages: Promise<readonly ImMessage[]> } | undefined
  private areGroupsLoaded = false
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private isDisposed = false

  constructor(client: ImClient = messagingClient) {
    super(client)
    makeObservable(this, {
      appKey: observable,
      agoraUserId: observable,
      isLoggedIn: observable,
      loginState: observable,
      agoraStatus: observable,
      hasStorageFailed: observable,
    })
  }

  onInit(): void {
    locator.put(GroupMessaging, () => this.messaging)
    this.disposers = [
      eventBus.on(NetworkStatusEvent, ({ results }) => {
        if (!isOnline(results)) return this.setConnectionState('failed', 'network_not_available')
        this.login.retryNow()
        if (this.client.isConnected) this.setConnectionState('', 'connected')
      }),
      reaction(
        () => this.topGroupIds,
        (ids) => storedChatListState.setTopGroupIds(this.agoraUserId, ids),
        { delay: 500, equals: compareStructural },
      ),
      () => this.login.stop(),
      () => this.groupEvents.stop(),
      () => this.cache.stop(),
    ]
    void this.showCachedGroups()
  }

  onClose(): void {
    this.isDisposed = true
    clearTimeout(this.retryTimer)
    locator.delete(GroupMessaging)
    for (const dispose of this.disposers) dispose()
    this.connectedListeners.clear()
  }

  /** Starts the messaging client and shows the groups stored on this device. Resolves to false if the client fails. */
  async initSDK(appKey: string): Promise<boolean> {
    try {
      this.registerClientHandlers()
      await this.client.init(appKey, this.agoraUserId)
      runInAction(() => {
        this.appKey = appKey
        this.setZorviGroup(storedChatListState.getUserZorviGroupId())
      })
      await this.showTopGroupsFirst(storedChatListState.getTopGroupIds(this.agoraUserId))
      groupRemovalNotices.showPending()
      this.client.startCallbacks()
      return true
    } catch (error) {
      inAppLogUtil.logError(`agora: The client can't start: ${error}`)
      this.handleStorageFailure()
      return false
    }
  }

  /** Connects in the background, unless already connected. */
  sign(): void {
    if (!this.client.isConnected) void this.login.loginWithRetry()
    else if (!this.isLoggedIn) this.onConnected()
  }

  /** The listener runs on every new connection until it's removed. */
  addAgoraConnectedListener(key: string, listener: () => void): void {
    if (key) this.connectedListeners.set(key, listener)
  }

  removeAgoraConnectedListener(key: string): void {
    this.connectedListeners.delete(key)
  }

  /** Called on touchstart, to read the first screen of messages. The page gets them with `getPrefetchedMessages`. */
  prefetchMessages(imGroupId: ImGroupId): Promise<readonly ImMessage[]> {
    const messages = this.appKey === '' ? Promise.resolve([]) : this.messaging.prefetchMessages(imGroupId)
    this.prefetched = { imGroupId, messages }
    return messages
  }

  /** Returns the messages from `prefetchMessages`, or none if it was last called for another group. */
  async getPrefetchedMessages(imGroupId: ImGroupId): Promise<readonly ImMessage[]> {
    return this.prefetched?.imGroupId === imGroupId ? this.prefetched.messages : []
  }

  private registerClientHandlers(): void {
    const { client } = this
    const connection: Partial<ImHandlers['connection']> = {
      connected: () => this.onConnected(),
      disconnected: () => this.setConnectionState('RE_LOGIN', 'disconnected'),
      storageFailed: () => this.handleStorageFailure(),
      kickedByOtherDevice: () => void this.signOutKickedDevice(),
      tokenWillExpire: () => void this.login.renewToken(),
      tokenDidExpire: () => void this.login.renewToken(),
    }
    client.setHandlers('connection', 'group_chat', connection)
    client.setHandlers('chat', 'group_chat', {
      messagesReceived: (messages) => {
        void this.receiver.receive(messages)
        this.messaging.recallIfCanceled(messages)
      },
      messagesRecalled: (messages) => {
        this.receiver.dropRecalled(messages)
        eventBus.fire(new MessageRecalled(messages))
        for (const imGroupId of new Set(messages.map((message) => message.conversationId)))
          this.refreshAfterRecall(imGroupId).catch((error) => inAppLogUtil.logError(`agora: ${error}`))
        for (const message of messages)
          updateNotificationAfterRecall(client, message).catch((error) =>
            inAppLogUtil.logError(`agora: ${error}`),
          )
      },
      messageContentChanged: (message) => {
        eventBus.fire(new MessageUpdated(message))
        this.replaceLastMessage(message)
        // A recall needs the back end's message id, which may only be part of this update.
        this.messaging.recallIfCanceled([message])
      },
      olderMessageChanged: (message) => {
        const card = parseMessage(message)?.game_info
        if (card) eventBus.fire(new GameCardMessageEvent(card, false))
      },
    })
    client.setHandlers('send', 'group_chat', {
      error: (id, message, { code, description }) => {
        inAppLogUtil.logError(`send message failed, code: ${code}, desc: ${description}`)
        const isWaitingInOutbox = code === ImErrorCode.unreachable
        const isRemovedFromGroup = code === ImErrorCode.unknownGroup
        // Shows the unsent message in the open conversation.
        if (isWaitingInOutbox && !this.messaging.hasPendingRecall(id))
          eventBus.fire(new AgoraMessageEvent(message))
        // Users who were removed from the group get a notice anyway.
        if (!isWaitingInOutbox && !isRemovedFromGroup) showFailToast(description)
        this.refreshGroup(message.conversationId)
      },
    })
    client.setHandlers('group', '1', this.groupEvents)
  }

  private onConnected(): void {
    inAppLogUtil.logInfo(`agora: connected, after ${this.agoraStatus}`)
    this.setConnectionState('', 'connected')
    if (!this.areGroupsLoaded) void this.getJoinedGroupFromServer()
    void this.messaging.sendPendingRecalls()
    for (const listener of this.connectedListeners.values()) listener()
    eventBus.fire(new GroupNotificationInitEvent())
  }

  private handleStorageFailure(): void {
    runInAction(() => {
      this.hasStorageFailed = true
    })
  }

  private setConnectionState(loginState: AgoraLogic['loginState'], agoraStatus: AgoraStatus): void {
    runInAction(() => {
      if (loginState === '') this.hasStorageFailed = false
      this.loginState = loginState
      this.agoraStatus = agoraStatus
      this.isLoggedIn = this.client.isConnected
    })
  }

  /** Shows the groups that were synced while connecting. On the first start, also fetches the complete list. */
  private async getJoinedGroupFromServer(): Promise<void> {
    try {
      await this.refresh()
      if (this.isDisposed) return
      void this.ensureZorviGroup()
      if (!this.hasSyncedGroups) await this.fetchConversations()
      this.areGroupsLoaded = true
      this.removeOutdatedCachedGroups()
    } catch (error) {
      inAppLogUtil.logError(`agora: The groups can't be loaded: ${error}`)
    }
    this.cache.scheduleTopGroups()
  }

  /**
   * Fetches the complete list. Calls `setHasSync` only after the last page, because the list isn't fetched again after
   * that.
   */
  private async fetchConversations(): Promise<void> {
    let cursor = ''
    do {
      cursor = (await this.client.fetchConversations({ cursor, limit: conversationsPerRequest })).cursor
    } while (cursor)
    storedChatListState.setHasSync(this.agoraUserId)
    await this.refresh()
  }

  /** The user may have deleted or left groups on another device. Otherwise, each start would show them for a moment. */
  private removeOutdatedCachedGroups(): void {
    const listedIds = new Set(this.conversationList.map(({ imGroupId }) => imGroupId))
    for (const { groupAgoraId } of this.isarGroupList)
      if (!listedIds.has(groupAgoraId)) this.removeFromListAndCache(groupAgoraId)
  }

  protected override get hasSyncedGroups(): boolean {
    return storedChatListState.getHasSync(this.agoraUserId)
  }

  /** Makes sure that the user has a group with the assistant. Retries with exponential backoff. */
  private async ensureZorviGroup(retryDelay = minRetryDelay): Promise<void> {
    clearTimeout(this.retryTimer)
    const imGroupId = await createZorviGroup()
    if (imGroupId) {
      this.setZorviGroup(imGroupId)
      if (!this.zorviPersonaModel) await this.getZorviGroupPersona(imGroupId)
    } else if (this.zorviGroupId === '' && !this.isDisposed) {
      const nextDelay = Math.min(retryDelay * 2, maxRetryDelay)
      this.retryTimer = setTimeout(() => void this.ensureZorviGroup(nextDelay), retryDelay)
    }
  }

  private async showCachedGroups(): Promise<void> {
    try {
      const groups = await getIsarData()
      this.setCachedGroups(groups)
    } catch (error) {
      inAppLogUtil.logError(`The cached groups can't be read: ${error}`)
    }
  }

  private replaceLastMessage(message: ImMessage): void {
    const group = this.getGroup(message.conversationId)
    if (group.lastMessage?.id !== message.id) return
    runInAction(() => {
      group.lastMessage = message
    })
  }

  private refreshGroup(imGroupId: ImGroupId): void {
    this.getNewGroupInfo(imGroupId).catch((error) => inAppLogUtil.logError(`agora: ${error}`))
  }

  private async signOutKickedDevice(): Promise<void> {
    inAppLogUtil.logWarning('agora: The account was signed in on another device.')
    await LoadingUtil.showWhile(signOut())
    showInfoToast(S.current.sessionExpiredPleaseLogInAgain)
  }
}

/** The stored id if it belongs to the signed-in user, otherwise the id that the back end assigns by default. */
function ownImUserId(): string {
  const imUserId = locator.find(StorageService).getAgoraUserId()
  const isStoredIdValid = imUserId !== '' && imUserId.endsWith(currentUserId())
  return isStoredIdValid ? imUserId : `zorvi_user_${currentUserId()}`
}

sessionLifecycle.onSignOut(async ({ deleteAccount }) => {
  const agora = locator.maybeFind(AgoraLogic)
  locator.delete(AgoraLogic)
  // Forget which conversations the user has deleted. The service has deleted them, too, and the next user may be in the
  // same groups and want to see them.
  storedChatListState.removeDeleteConversation()
  groupRemovalNotices.clear()
  const { client } = agora ?? { client: messagingClient }
  if (deleteAccount) {
    if (agora) storedChatListState.removeHasSync(agora.agoraUserId)
    await client.deleteLocalData()
  }
  await client.logout()
})
