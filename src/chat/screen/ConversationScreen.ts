/*
 * Holds together the parts of one conversation: messages, composer, scrolling, voice and games.
 * The constructor connects them, `open` subscribes to events and starts loading, and `close`
 * undoes this through the functions gathered in `endings`. Members, their number and the tasks are
 * loaded at opening and again whenever the messaging service connects. Results land in the shared
 * `group` and in the controller, from where the other parts read them.
 */
import { runInAction } from 'mobx'
import { GroupVoice } from '../../calls/GroupVoice'
import { groupRtcSelectPeoplePage } from '../../calls/groupRtcSelectPeoplePage'
import { RtcLogic } from '../../calls/RtcLogic'
import { ask } from '../../core/api/ask'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { GroupInfoEvent } from '../../core/events/GroupInfoEvent'
import { whileInSight } from '../../core/navigator/whileInSight'
import { reportPageUsage } from '../../core/reportPageUsage'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { GameJoinLogic } from '../../games/GameJoinLogic'
import { AgoraAboutUtils } from '../../im/AgoraAboutUtils'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { GroupChat } from '../../model/group/GroupChat'
import { getGroupId } from '../../model/group/groupCalls'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { whenKeyboardMoves } from '../../ui/widgets/whenKeyboardMoves'
import { MessageInputController } from '../composer/MessageInputController'
import { GroupChatMessageController } from '../controller/GroupChatMessageController'
import { VoicePlayerManagerMulti } from '../voices/VoicePlayerManagerMulti'
import type { Conversation } from './Conversation'
import { MessageScroll } from './list/MessageScroll'
import { MessageSections } from './list/MessageSections'

/** One open conversation, from the moment its page is built until it is closed. */
export class ConversationScreen implements Conversation {
  readonly isGameRoom = false
  readonly calls = locator.put(RtcLogic, () => new RtcLogic())
  readonly voice: GroupVoice
  readonly games: GameJoinLogic
  readonly ownAvatarUrl = locator.find(StorageService).getUserInfoData().avatarUrl ?? ''
  readonly controller: GroupChatMessageController
  readonly composer: MessageInputController
  readonly sections: MessageSections
  readonly scroll: MessageScroll
  /**
   * Filled by `open`; until then `close` has nothing to do.
   */
  private endings: (() => void)[] = []

  constructor(readonly group: GroupChat) {
    this.voice = new GroupVoice(group.imGroupId, this.calls)
    this.games = new GameJoinLogic(group)
    this.controller = new GroupChatMessageController(group)
    this.composer = new MessageInputController(this.controller)
    // Passed as a function, so that each call reads the controller's list as it is at that moment.
    this.sections = new MessageSections(() => this.controller.messageList)
    this.scroll = new MessageScroll(this.controller, this.sections)
    // The scroller needs the controller to be built, so the controller gets its way to scroll only
    // afterwards.
    this.controller.scrollTo = (message) => this.scrollToMessage(message)
  }

  get userId(): string {
    return this.controller.currentUserId
  }

  scrollToMessage(message: GroupChatMessageModel): Promise<void> {
    return this.scroll.toMessage(message)
  }

  scrollToNewest(): void {
    this.scroll.toNewest()
  }

  open(): void {
    const { controller, composer } = this
    const { imGroupId } = this.group
    this.group.isOnScreen = true
    controller.onInit()
    composer.onInit()
    // Names this screen's listener, so that `close` removes this one and no other.
    const key = crypto.randomUUID()
    this.agora?.addAgoraConnectedListener(key, () => {
      // Messages may have been missed while there was no connection, and members or tasks may have
      // changed.
      void controller.history.goOn()
      this.loadGroup()
    })
    // Nobody has read what arrives while the app is in the background.
    const readWhatIsSeen = () => {
      // Runs both when a message arrives and when the app changes state. A message that came in
      // the background is thus marked once the app is `resumed`.
      if (appLifecycle.state === 'resumed') this.agora?.markArrivedRead(imGroupId)
    }
    // Some entries are functions for later, while others are calls that start something now and
    // return the way to end it: `games.open()` runs here, `voice.close()` at closing. Whatever is
    // added must leave a function in the list.
    this.endings = [
      () => {
        this.group.isOnScreen = false
      },
      () => this.agora?.removeAgoraConnectedListener(key),
      eventBus.on(GroupInfoEvent, ({ refreshMembers, memberLeft }) => {
        // Someone leaving changes both the list and the number, which `loadMembers` fetches
        // together.
        if (refreshMembers || memberLeft) this.loadMembers()
      }),
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        // The bus carries the messages of other conversations too.
        if (message.conversationId === imGroupId) readWhatIsSeen()
      }),
      appLifecycle.observe(readWhatIsSeen),
      whenKeyboardMoves((isShown) => {
        // The keyboard takes room from the list, so the newest message is brought back into view
        // at once, without a movement that would compete with the keyboard's.
        if (isShown) this.scroll.toNewest({ isAnimated: false })
        else composer.keyboardHidden()
      }),
      whileInSight('/GroupChatMessagePage', reportPageUsage('group_message')),
      () => this.voice.close(),
      this.games.open(),
      () => composer.onClose(),
      () => controller.onClose(),
      () => void VoicePlayerManagerMulti.instance.stop(),
      () => void this.agora?.refreshUnread(imGroupId),
    ]
    // Marked as read after the history has come; if that fails with an error, the group stays as
    // it was.
    void controller.history.getHistoryMessage().then(() => this.agora?.setRead(imGroupId))
    this.loadGroup()
  }

  /**
   * Runs the endings in the order of the list, the composer before the controller it was built on.
   * The list isn't emptied, so a second call would run them all again.
   */
  close(): void {
    for (const end of this.endings) end()
  }

  async countMembers(): Promise<void> {
    if (!this.agora) return
    const count = await AgoraAboutUtils.getGroupCount(this.group.imGroupId)
    runInAction(() => {
      // A count of 0 doesn't replace a known one: with 12 members noted, 12 stays.
      this.group.memberCount = count || this.group.memberCount
    })
  }

  /** Lets the user pick whom to call; one call is enough. */
  callMembers(): void {
    if (!this.calls.call) void groupRtcSelectPeoplePage.open({ group: this.group })
  }

  /** The user may have come here before there is a connection to the messaging service. */
  private get agora(): AgoraLogic | undefined {
    return locator.maybeFind(AgoraLogic)
  }

  private loadGroup(): void {
    this.loadMembers()
    void this.loadTasks()
  }

  /**
   * Two separate requests, neither of which waits for the other: the list may be there before the
   * number or after it.
   */
  private loadMembers(): void {
    void this.controller.members.getGroupMembers()
    void this.countMembers()
  }

  private async loadTasks(): Promise<void> {
    const { group } = this
    const question = { third_chat_group_id: group.imGroupId, third_audio_group_id: '' }
    // The back end has its own id for the group, different from the messaging service's
    // `imGroupId`. Voice and tasks need it, so without an answer neither is started.
    const groupId = (await ask(getGroupId, question)).answer?.group_id
    if (groupId === undefined) return
    // After an `await` the code is no longer inside any MobX action, so the change needs one of
    // its own.
    runInAction(() => {
      group.groupId = groupId
    })
    // Each new connection leads here again, so `voice.open` must cope with being called
    // repeatedly.
    this.voice.open(groupId)
    await this.controller.tasks.getProcessList(groupId)
  }
}
