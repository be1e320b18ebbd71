import { GroupCallStatus } from '../calls/GroupCallStatus'
import { RtcLogic } from '../calls/RtcLogic'
import { ConversationScreenModel } from '../conversation/ConversationScreenModel'
import { MessageInputController } from '../conversation/composer/MessageInputController'
import { GroupChatMessageController } from '../conversation/controller/GroupChatMessageController'
import { createPageUsageReporter } from '../core/createPageUsageReporter'
import type { RouteEntry } from '../core/navigator/Navigator'
import { trackVisibleTime } from '../core/navigator/trackVisibleTime'
import { locator } from '../core/ServiceLocator'
import { GameJoinLogic } from '../games/GameJoinLogic'
import { fetchGroupId } from '../im/loadMembers'
import type { GroupChat } from '../model/group/GroupChat'
import { callMemberPickerPage, gameRoomPage } from '../routes/pages'
import { nextPaint } from '../ui/screen/nextPaint'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'

/** State and logic of a chat page. The page may be prerendered and never opened, so side effects start with `open`. */
export class ChatScreenModel extends ConversationScreenModel<MessageInputController> {
  readonly isGameRoom = false
  readonly calls = locator.put(RtcLogic, () => new RtcLogic())
  readonly groupCallStatus: GroupCallStatus
  readonly games: GameJoinLogic

  constructor(group: GroupChat, page?: RouteEntry) {
    const controller = new GroupChatMessageController(group)
    super(group, controller, new MessageInputController(controller), page)
    this.groupCallStatus = new GroupCallStatus(group.imGroupId, this.calls)
    this.games = new GameJoinLogic(group)
  }

  /** Lists the messages that were prefetched on touchstart. */
  async showPrefetchedMessages(): Promise<void> {
    const messages = await this.agora?.getPrefetchedMessages(this.group.imGroupId)
    if (messages) this.controller.history.showPrefetched(messages)
  }

  open(): void {
    this.addDisposers(
      trackVisibleTime(this.page, createPageUsageReporter('group_message')),
      () => this.groupCallStatus.stopPolling(),
      // If there is a game below this page, it continues with its voices when the user returns.
      () => gameRoomPage.isOpen || VoicePlayerManagerMulti.instance.stop(),
    )
    this.subscribeToUpdates()
    void this.load()
  }

  /** Lets the user pick the members to call, unless the user is already in a call. */
  openCallPicker(): void {
    if (!this.calls.call) void callMemberPickerPage.open({ group: this.group })
  }

  protected override handleReconnect(): void {
    super.handleReconnect()
    this.loadGroup()
    void this.loadTasksAndCall()
    void this.games.loadData()
  }

  private async load(): Promise<void> {
    const messages = this.controller.history.getHistoryMessage()
    // The task bar shifts the messages when it appears. Load it early, before the user taps one of them.
    void nextPaint().then(() => this.loadTasksAndCall())
    await this.waitForFirstMessages(messages)
    if (this.isClosed) return
    this.addDisposers(this.games.subscribe())
    this.loadGroup()
    await messages
    await this.markReadIfVisible()
  }

  private loadGroup(): void {
    const { agora, group } = this
    this.loadMembers()
    // The details are missing if the connection broke right after the group's messages had arrived.
    if (group.memberCount === 0) agora?.refreshTargetAvatar(group.imGroupId).catch(() => {})
    void agora?.getZorviGroupPersona(group.imGroupId)
  }

  private async loadTasksAndCall(): Promise<void> {
    const groupId = await fetchGroupId(this.group)
    if (groupId === '' || this.isClosed) return
    this.groupCallStatus.startPolling(groupId)
    await this.controller.tasks.loadRunningTasks(groupId)
  }
}
