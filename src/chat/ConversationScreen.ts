import { runInAction } from 'mobx'
import { GroupVoice } from '../calls/GroupVoice'
import { RtcLogic } from '../calls/RtcLogic'
import { MessageInputController } from '../conversation/composer/MessageInputController'
import { GroupChatMessageController } from '../conversation/controller/GroupChatMessageController'
import { OpenConversation } from '../conversation/OpenConversation'
import type { RouteEntry } from '../core/navigator/Navigator'
import { whileInSight } from '../core/navigator/whileInSight'
import { reportPageUsage } from '../core/reportPageUsage'
import { locator } from '../core/ServiceLocator'
import { GameJoinLogic } from '../games/GameJoinLogic'
import { AgoraAboutUtils } from '../im/AgoraAboutUtils'
import { groupIdOf } from '../im/loadGroup'
import type { GroupChat } from '../model/group/GroupChat'
import { groupChatGamePage, groupRtcSelectPeoplePage } from '../routes/pages'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'

/** One open conversation, from the moment its page is built until it is closed. */
export class ConversationScreen extends OpenConversation<MessageInputController> {
  readonly isGameRoom = false
  readonly calls = locator.put(RtcLogic, () => new RtcLogic())
  readonly voice: GroupVoice
  readonly games: GameJoinLogic

  constructor(group: GroupChat, page?: RouteEntry) {
    const controller = new GroupChatMessageController(group)
    super(group, controller, new MessageInputController(controller), page)
    this.voice = new GroupVoice(group.imGroupId, this.calls)
    this.games = new GameJoinLogic(group)
  }

  /** Lists what was read while the finger lay on the group's row. The page may never be opened. */
  async prepare(): Promise<void> {
    const messages = await this.agora?.messagesAhead(this.group.imGroupId)
    if (messages) this.controller.history.prepare(messages)
  }

  open(): void {
    this.atTheEnd(
      whileInSight(this.page, reportPageUsage('group_message')),
      () => this.voice.close(),
      // The voices of a game beneath go on with it.
      () => groupChatGamePage.isOpen || VoicePlayerManagerMulti.instance.stop(),
    )
    this.follow()
    void this.load()
  }

  async countMembers(): Promise<void> {
    if (!this.agora) return
    const count = await AgoraAboutUtils.getGroupCount(this.group.imGroupId)
    runInAction(() => {
      this.group.memberCount = count || this.group.memberCount
    })
  }

  /** Lets the user pick whom to call; one call is enough. */
  callMembers(): void {
    if (!this.calls.call) void groupRtcSelectPeoplePage.open({ group: this.group })
  }

  protected override reconnected(): void {
    super.reconnected()
    this.loadGroup()
    void this.games.loadData()
  }

  protected override loadMembers(): void {
    super.loadMembers()
    void this.countMembers()
  }

  private async load(): Promise<void> {
    const messages = this.controller.history.getHistoryMessage()
    await this.letThemShow(messages)
    if (this.isClosed) return
    this.atTheEnd(this.games.open())
    this.loadGroup()
    await messages
    await this.markListed()
  }

  private loadGroup(): void {
    this.loadMembers()
    void this.agora?.getZorviGroupPersona(this.group.imGroupId)
    void this.loadTasks()
  }

  private async loadTasks(): Promise<void> {
    const groupId = await groupIdOf(this.group)
    if (groupId === '' || this.isClosed) return
    this.voice.open(groupId)
    await this.controller.tasks.getProcessList(groupId)
  }
}
