import {
  compareStructural,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
  when,
} from 'mobx'
import type { GameActions, GameInviteAction } from '../../conversation/Conversation'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { ClickGuard } from '../../core/feedback/ClickGuard'
import { showFailToast } from '../../core/feedback/toastUtil'
import { isNull } from '../../core/format/isNull'
import { isVideo } from '../../core/format/isVideo'
import { valueIn } from '../../core/json/Codec'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { whileInSight } from '../../core/navigator/whileInSight'
import { reportPageUsage } from '../../core/reportPageUsage'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { fetchNewGroup } from '../../im/fetchNewGroup'
import { S } from '../../l10n/S'
import type { Game } from '../../model/game/Game'
import { GameMessageModel } from '../../model/game/GameMessageModel'
import { type GameModel, getGameInfo } from '../../model/game/gameCalls'
import {
  type GameIdentity,
  type GameSettingsSharePageType,
  type GameState,
  gameStateOf,
} from '../../model/game/gameStates'
import type { GroupExtension } from '../../model/group/GroupExtension'
import { getGroupInfo } from '../../model/group/groupCalls'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { ImMessage } from '../../platform/im/ImClient'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { vibration } from '../../platform/vibration/vibration'
import { createCharacter } from '../../routes/createCharacter'
import { GameDoor } from '../../routes/GameDoor'
import { openConversations } from '../../routes/openConversations'
import type { GameRoomProps } from '../../routes/pages'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { playedVoices } from '../../voice/playedVoices'
import { VoicePlayerManagerMulti } from '../../voice/VoicePlayerManagerMulti'
import { gameSound } from '../GameSound'
import { gameSettingsSheet, playerOnlineSheet } from '../pages'
import { GameConversation } from './GameConversation'
import { GameReplies } from './GameReplies'
import { GameScene } from './GameScene'
import { isSaidBy, questionIn } from './questionIn'

const countdownTime = 4000
/** The finger is answered before all else changes. */
const restartDelay = 300

/**
 * One open game, from the moment its page is built until it is closed. Whatever takes its time looks afterwards
 * whether the room is still open.
 */
export class GameRoom implements GameActions {
  title: string
  /** Told while the game's group is being made. */
  introduction = ''
  /** Without an answer it is lost, and tried again with the network. */
  creation: 'none' | 'running' | 'failed' | 'lost' = 'none'

  /** How far the game is, as its group says. */
  groupState: GameState = 'notStarted'
  showStartAnimation = false
  /** The friend has come for whom the game was waiting. The group itself may say so later. */
  isUnlocked = false

  /** What is known of it by now. */
  game: Game
  conversation: GameConversation | undefined
  shareCode = ''
  readonly scene: GameScene
  readonly replies = new GameReplies()

  private groupId: ImGroupId
  private parentGroupId: ImGroupId
  /** After the end: the next game, to which friends are invited. It costs something, so there is one. */
  private next: GameModel | undefined
  /** The user waits there for whom they have invited. */
  private isNextShared = false
  private isClosed = true
  /** Another room has taken its place, and its music. */
  private isReplaced = false
  /** The group has been made for this room. */
  private isNew = false
  /** When something was told last, while the room was open. */
  private toldAt = Number.NEGATIVE_INFINITY
  /** What had been said last when the user asked for a reply. */
  private lastBeforeHelp: GroupChatMessageModel | undefined
  private endings: (() => void)[] = []

  constructor(
    readonly wish: GameRoomProps,
    private readonly page?: RouteEntry,
  ) {
    this.game = wish.game ?? {}
    this.title = this.game.gameName || S.current.game
    this.groupId = wish.groupId
    this.parentGroupId = wish.parentGroupId ?? ''
    this.scene = new GameScene(this.game.gameBackgroundImage)
    makeObservable(this, {
      title: observable,
      introduction: observable,
      creation: observable,
      groupState: observable,
      showStartAnimation: observable,
      isUnlocked: observable,
      game: observableRef,
      conversation: observableRef,
      isGameLive: computed,
    })
  }

  /** There is a story to be read, and to be answered. */
  get isGameLive(): boolean {
    return this.conversation !== undefined && !this.showStartAnimation
  }

  /** Players wait for their host to begin, and the host for nobody. */
  get gameState(): GameState {
    const isAwaited = this.conversation && this.groupState === 'notStarted' && this.gameIdentity === 'host'
    return isAwaited ? 'inProgress' : this.groupState
  }

  /** Whoever was the host may leave, and another player is it from then on. */
  get gameIdentity(): GameIdentity {
    if (!this.conversation || this.isNew) return 'host'
    const { group, userId } = this.conversation
    return group.extension.owner_user?.user_id === userId ? 'host' : 'player'
  }

  /** The group was made by an older version of the game, or waits for a friend of the user. */
  get lock(): 'oldVersion' | 'experience' | undefined {
    const extension: GroupExtension = this.conversation?.group.extension ?? {}
    if (extension.is_new_version === false) return 'oldVersion'
    const isWaiting = extension.is_game_exp_group && extension.is_game_exp_group_unlocked === false
    return isWaiting && !this.isUnlocked && !this.isNew && !this.showStartAnimation ? 'experience' : undefined
  }

  get isOver(): boolean {
    return this.gameState === 'finished'
  }

  get gameId(): string {
    return this.game.gameId ?? ''
  }

  open(): void {
    this.isClosed = false
    this.scene.open()
    this.hush()
    const { gameBgm, gameOpeningAnimation, gameBackgroundImage } = this.game
    this.scene.playMusic(gameBgm)
    if (gameOpeningAnimation) void this.scene.show(gameOpeningAnimation, true)
    else void this.scene.show(gameBackgroundImage)
    void GlobalNetUtils.onRequestUserRemaining()
    this.endings = [
      reaction(
        () => [this.isCovered, this.isTalking],
        () => this.hush(),
        { equals: compareStructural },
      ),
      appLifecycle.observe(() => this.hush()),
      whileInSight(this.page, reportPageUsage('group_message')),
      // Another tab has turned teen mode on, or only the group itself says what is played there.
      reaction(
        () => GameDoor.isWithheld(this.game),
        (isWithheld) => isWithheld && this.withhold(),
      ),
    ]
    if (this.groupId) this.enter()
    else void this.create()
  }

  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    for (const end of this.endings) end()
    this.replies.clear()
    this.scene.close()
    this.conversation?.close()
    if (this.groupId) this.report(AnalyticEvent.gamePageDuration, { group_id: this.groupId, page_out: now() })
    if (!this.isReplaced) gameSound.leave(this.scene)
    void this.putNextAway()
  }

  /** Makes the group in which the game is played, and tells meanwhile what it is about. */
  async create({ isRepeated = false } = {}): Promise<void> {
    const { gameId, parentGroupId } = this
    if (!gameId || this.creation === 'running') return
    this.set({ creation: 'running' })
    const introduction = this.introduce()
    let creation: 'failed' | 'lost' = 'failed'
    const made = await GameDoor.make({
      gameId,
      parentGroupId,
      mayGoOn: this.wish.pushType !== 1,
      // Whoever has left is led nowhere any more.
      beforeOffer: () => (this.isClosed ? new Promise(() => {}) : this.leave()),
      whenLost: () => {
        creation = 'lost'
        if (!isRepeated) showFailToast(S.current.systemBusyPleaseTryAgain)
      },
    })
    if (this.isClosed) return
    if (!made?.third_chat_group_id) return this.set({ creation })
    this.groupId = made.third_chat_group_id
    this.shareCode = made.game_group_share_code
    if (introduction.spoken) playedVoices.add(this.groupId, introduction.spoken)
    this.isNew = !made.isGoingOn
    this.enter()
  }

  leave(): void {
    if (this.page) navigator.remove(this.page)
  }

  /** The same game from its beginning, in a group of its own. */
  async restart({ isInParentGroup = true } = {}): Promise<void> {
    vibration.vibrate(40)
    await new Promise((resolve) => setTimeout(resolve, restartDelay))
    this.moveTo('', isInParentGroup ? this.ownParentGroupId : '')
  }

  async answer(text: string): Promise<void> {
    this.replies.clear()
    await this.conversation?.composer.say(text)
  }

  typeFreely(): void {
    this.replies.clear()
    this.conversation?.composer.write()
  }

  /** A tap beside everything puts away what is open. */
  dismiss(): void {
    this.replies.dismiss()
    this.conversation?.composer.dismiss()
  }

  replyForMe({ imMessageId = '' }: GroupChatMessageModel): void {
    this.lastBeforeHelp = this.conversation?.controller.messageList[0]
    void this.replies.help(this.gameId, this.groupId, imMessageId)
  }

  choose(action: GameInviteAction, message: GroupChatMessageModel): void {
    void this.conversation?.controller.forget(message)
    const event = action === 'invite' ? AnalyticEvent.gameInviteChosen : AnalyticEvent.gameContinueChosen
    this.report(event)
    if (action === 'invite') this.openSettings('share')
    if (action === 'createCharacter') createCharacter(AnalyticEvent.avatarGamePopupClick)
  }

  isArriving(message: GroupChatMessageModel): boolean {
    const isNew = performance.now() - this.toldAt < 1000
    return isNew && message === this.conversation?.controller.messageList[0]
  }

  /** How loud it is, and how friends come here. */
  openSettings(pageType: GameSettingsSharePageType = 'settings'): void {
    this.conversation?.composer.dismiss()
    if (pageType === 'settings') this.report(AnalyticEvent.gameRoomSetting)
    // Other apps open only right after a tap: it has to be known by then. The next game is made only when it is wanted.
    if (!this.isOver) void this.learnShareCode()
    void gameSettingsSheet.open({
      ...this.shown,
      pageType,
      shareCode: () => (this.isOver ? this.next?.game_group_share_code : this.shareCode),
      findShareCode: () => this.findShareCode(),
      onRestart: () => void this.restart({ isInParentGroup: this.isOver }),
      // When the story is over, the user waits for their friends in a new one.
      onShared: () => {
        if (!this.next) return
        this.isNextShared = true
        this.moveTo(this.next.third_chat_group_id, this.ownParentGroupId)
      },
    })
  }

  invite(from: AnalyticEvent = AnalyticEvent.gameInvite): void {
    this.report(from)
    this.openSettings('share')
  }

  endStartAnimation(): void {
    if (this.isClosed) return
    this.set({ showStartAnimation: false, groupState: 'inProgress' })
  }

  /** Another page lies over the game, or a picture or film in full. Sheets leave the stage in sight. */
  private get isCovered(): boolean {
    const { stack } = navigator
    const above = this.page ? stack.slice(stack.indexOf(this.page) + 1) : []
    return above.some(({ kind, name }) => kind === 'page' || name === '/MediaPreviewDialog')
  }

  private get isTalking(): boolean {
    return this.conversation?.composer.talk.isOpen === true
  }

  private get shown() {
    const { gameId, title: gameName, game } = this
    return {
      gameId,
      gameName,
      gameIntroduction: game.gameIntro ?? '',
      gameSettingIcon: game.gameSettingImage ?? '',
      gameNum: game.gameActiveValue ?? 0,
    }
  }

  /** Shows and tells what the game is about. `spoken` once a voice has begun to. */
  private introduce(): { spoken: string } {
    const introduction = { spoken: '' }
    void ask(getGameInfo, { game_id: this.gameId }).then(({ answer }) => {
      const game = answer?.success && answer.data?.game_info
      if (!game || this.isClosed || this.conversation) return
      this.set({ title: game.gameName || this.title, introduction: game.gameIntro ?? '' })
      introduction.spoken = game.gameIntroTts?.uri ?? ''
      if (introduction.spoken) VoicePlayerManagerMulti.instance.appendPlaylist([introduction.spoken])
    })
    return introduction
  }

  /** Of this game, or of the next one when this one is over. */
  private async findShareCode(): Promise<string> {
    const code = await (this.isOver ? this.codeOfNext() : this.learnShareCode())
    if (code === '') showFailToast(S.current.oopsTheNetworkJustDroppedTryAgain)
    return code ?? ''
  }

  private async learnShareCode(): Promise<string> {
    this.shareCode ||= await shareCodeOf(this.groupId)
    return this.shareCode
  }

  /** Undefined when there is no such game: the user has been told why. */
  private async codeOfNext(): Promise<string | undefined> {
    const { gameId, ownParentGroupId: parentGroupId } = this
    this.next ??= await GameDoor.make({ gameId, parentGroupId, isForFriends: true })
    if (this.isClosed) void this.putNextAway()
    if (this.next) this.next.game_group_share_code ||= await shareCodeOf(this.next.third_chat_group_id)
    return this.next?.game_group_share_code
  }

  /**
   * Where nobody was invited, the card of the game would go on leading to "Waiting for your friend". Its group stays, and
   * the first friend brings it back: a link may have gone out all the same.
   */
  private async putNextAway(): Promise<void> {
    if (!this.next || this.isNextShared) return
    const group = await fetchNewGroup(this.next.third_chat_group_id)
    // One that is announced in a group has begun.
    if (group?.extension.is_game_exp_group_unlocked !== false) return
    await locator.maybeFind(AgoraLogic)?.deleteConversation(group.imGroupId, { deleteMessages: false })
  }

  /** Players who came by a link aren't in the group where the game was started: they can't announce another one there. */
  private get ownParentGroupId(): ImGroupId {
    const { conversationList } = locator.find(AgoraLogic)
    return conversationList.find(({ imGroupId }) => imGroupId === this.parentGroupId)?.imGroupId ?? ''
  }

  /** The music of a room that is replaced goes on in the next one. */
  private hush(): void {
    if (this.isReplaced) return
    const isCovered = appLifecycle.state === 'paused' || this.isCovered
    this.scene.hush({ isCovered, isTalking: this.isTalking })
  }

  private set(change: Partial<GameRoom>): void {
    runInAction(() => Object.assign(this, change))
  }

  private report(event: AnalyticEvent, more: object = {}): void {
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: this.gameId, ...more })
  }

  private enter(): void {
    const { groupId, isNew } = this
    const group = locator.find(AgoraLogic).groupOf(groupId)
    const conversation = new GameConversation(group, this, this.page)
    const isFollowing = !isNew && this.wish.pushType === 1
    this.report(AnalyticEvent.gamePageDuration, { group_id: groupId, page_in: now() })
    // What the group itself says comes after this.
    this.set({
      conversation,
      creation: 'none',
      groupState: 'inProgress',
      showStartAnimation: isFollowing,
    })
    if (isFollowing) setTimeout(() => this.endStartAnimation(), countdownTime)
    this.endings.push(
      openConversations.note({ imGroupId: groupId, isGame: true }),
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        if (message.conversationId === groupId) this.follow(message)
      }),
    )
    this.applyExtension(group.extension)
    void this.read(conversation, isFollowing)
    void fetchNewGroup(groupId).then((group) => {
      if (group && !this.isClosed) this.applyExtension(group.extension)
    })
  }

  /** Goes on where the story stands, which a phone without a connection learns later. */
  private async read(conversation: GameConversation, isReadOut: boolean): Promise<void> {
    const { composer, controller, userId } = conversation
    const { history } = controller
    const stopWaiting = when(
      // The first messages are listed before the films among all of them are known.
      () => controller.messageList.length > 0 && !history.isLoadingHistory,
      () => {
        const made = history.gameMultimodalMessages.flatMap(({ uri = '' }) => (isVideo(uri) ? uri : []))
        this.scene.media.show(made.reverse())
      },
    )
    const stopOffering = reaction(
      () => questionIn(controller.messageList, userId),
      (question) => {
        if (question === 'answered') return this.replies.clear()
        const isWriting = composer.hasText && composer.field.isFocused
        if (!this.isOver) this.replies.offer(question?.preset_replies ?? {}, { isWriting })
      },
    )
    const isHelped = (message: GroupChatMessageModel) => message === this.lastBeforeHelp
    const stopHelping = reaction(
      () =>
        this.replies.showHelpMeReply && questionIn(controller.messageList, userId, isHelped) === 'answered',
      (isTooLate) => isTooLate && this.replies.dismiss(),
    )
    const stopSkipping = reaction(
      () => isSaidBy(userId, controller.messageList[0]),
      // Whoever answers has read what was still to be read out.
      (hasAnswered) => hasAnswered && VoicePlayerManagerMulti.instance.skip(),
    )
    this.endings.push(stopWaiting, stopOffering, stopHelping, stopSkipping)
    await conversation.open({ isReadOut })
  }

  private applyExtension(extension: GroupExtension): void {
    const { game_info, game_status, parent_agora_group_id: parent } = extension
    if (!isNull(parent)) this.parentGroupId = parent
    if (game_status !== undefined && !this.showStartAnimation)
      this.set({ groupState: gameStateOf(game_status) })
    if (this.isOver) this.replies.clear()
    if (game_info) {
      const game = { ...this.game, ...game_info }
      this.set({ game, title: game.gameName || this.title })
      this.scene.still = game.gameBackgroundImage ?? ''
    }
    const { gameBgm, gameBackgroundImage } = this.game
    const { game_background_attachment: background, game_bgm_attachment: music } = extension
    if (isNull(background)) this.scene.showFirst(gameBackgroundImage)
    else void this.scene.show(background)
    this.scene.playMusic(isNull(music) ? gameBgm : music)
  }

  private follow({ body }: ImMessage): void {
    this.toldAt = performance.now()
    const said = GameMessageModel.read(valueIn(body.params.app_data))
    if (body.event !== 'group_chat' || !said) return
    const event = said.game_event_dict?.event_key
    if (event === 'sound_effect') this.scene.playPlot(said.sound_effect?.audio_preview_url)
    if (event === 'game_aigc_generated') this.showMade(said.output_params?.uri)
    if (event === 'game_transition') this.scene.turnTo(said.chapter_info)
    if (event === 'game_finished') {
      this.set({ groupState: 'finished' })
      this.replies.clear()
    }
    if (event === 'game_unlocked') this.set({ isUnlocked: true })
    if (['add_members_self', 'quit_group'].includes(said.notification_type ?? ''))
      void this.conversation?.controller.members.getGroupMembers()
  }

  private withhold(): void {
    gameSettingsSheet.close()
    playerOnlineSheet.close()
    this.leave()
    GameDoor.refuses(this.game)
  }

  /** It comes over everything, whatever the user was looking at. */
  private showMade(url = ''): void {
    if (!url) return
    this.conversation?.composer.dismiss()
    eventBus.fire('media_review_page_close')
    this.scene.showMade(url)
  }

  /** To the room of a game that is already there, or of a new one. */
  private moveTo(groupId: ImGroupId, parentGroupId: ImGroupId): void {
    if (!this.gameId || this.isClosed || navigator.top !== this.page) return
    // Another tap may have been quicker, and each new game costs something.
    ClickGuard.run(() => {
      if (this.isReplaced) return
      this.isReplaced = true
      void GameDoor.open({ game: this.game, groupId, parentGroupId, pushType: 1 })
    })
  }
}

async function shareCodeOf(third_chat_group_id: ImGroupId): Promise<string> {
  const { answer } = await ask(getGroupInfo, { third_chat_group_id })
  return answer?.data?.share_code ?? ''
}

const now = () => Math.trunc(Date.now() / 1000)
