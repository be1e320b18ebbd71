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
import { groupIdOf } from '../im/loadGroup'
import type { GroupChat } from '../model/group/GroupChat'
import { groupChatGamePage, groupRtcSelectPeoplePage } from '../routes/pages'
import { painted } from '../ui/screen/painted'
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

  /** Lets the user pick whom to call; one call is enough. */
  callMembers(): void {
    if (!this.calls.call) void groupRtcSelectPeoplePage.open({ group: this.group })
  }

  protected override reconnected(): void {
    super.reconnected()
    this.loadGroup()
    void this.loadTasks()
    void this.games.loadData()
  }

  private async load(): Promise<void> {
    const messages = this.controller.history.getHistoryMessage()
    // Their bar moves the messages: the sooner, the fewer fingers are there.
    void painted().then(() => this.loadTasks())
    await this.letThemShow(messages)
    if (this.isClosed) return
    this.atTheEnd(this.games.open())
    this.loadGroup()
    await messages
    await this.markListed()
  }

  private loadGroup(): void {
    const { agora, group } = this
    this.loadMembers()
    // The phone has messages of it, and lost the connection before it knew whose they are.
    if (group.memberCount === 0) agora?.refreshTargetAvatar(group.imGroupId).catch(() => {})
    void agora?.getZorviGroupPersona(group.imGroupId)
  }

  private async loadTasks(): Promise<void> {
    const groupId = await groupIdOf(this.group)
    if (groupId === '' || this.isClosed) return
    this.voice.open(groupId)
    await this.controller.tasks.getProcessList(groupId)
  }
}
