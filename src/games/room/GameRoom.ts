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
import { parseJson } from '../../core/json/Codec'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { trackVisibleTime } from '../../core/navigator/trackVisibleTime'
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
  gameStateFromStatus,
} from '../../model/game/gameStates'
import type { GroupExtension } from '../../model/group/GroupExtension'
import { getGroupInfo } from '../../model/group/groupCalls'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { ImMessage } from '../../platform/im/ImClient'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { vibration } from '../../platform/vibration/vibration'
import { GameLauncher } from '../../routes/GameLauncher'
import { openCharacterCreator } from '../../routes/openCharacterCreator'
import { openConversations } from '../../routes/openConversations'
import type { GameRoomProps } from '../../routes/pages'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { playedVoices } from '../../voice/playedVoices'
import { VoicePlayerManagerMulti } from '../../voice/VoicePlayerManagerMulti'
import { gameSound } from '../GameSound'
import { gameSettingsSheet, playerOnlineSheet } from '../pages'
import { findOpenQuestion, isSentBy } from './findOpenQuestion'
import { GameConversation } from './GameConversation'
import { GameScene } from './GameScene'
import { ReplySuggestions } from './ReplySuggestions'

const countdownMs = 4000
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
  creationStatus: 'none' | 'running' | 'failed' | 'lost' = 'none'

  /** How far the game is, as its group says. */
  groupGameState: GameState = 'notStarted'
  showStartAnimation = false
  /** The friend has come for whom the game was waiting. The group itself may say so later. */
  isUnlocked = false

  /** What is known of it by now. */
  game: Game
  conversation: GameConversation | undefined
  shareCode = ''
  readonly scene: GameScene
  readonly replySuggestions = new ReplySuggestions()

  private groupId: ImGroupId
  private parentGroupId: ImGroupId
  /** After the end: the next game, to which friends are invited. It costs something, so there is one. */
  private nextGame: GameModel | undefined
  /** The user waits there for whom they have invited. */
  private isNextGameShared = false
  private isClosed = true
  /** Another room has taken its place, and its music. */
  private isReplaced = false
  /** The group has been made for this room. */
  private isNewGroup = false
  /** When something was told last, while the room was open. */
  private lastMessageAt = Number.NEGATIVE_INFINITY
  /** What had been said last when the user asked for a reply. */
  private newestMessageBeforeHelp: GroupChatMessageModel | undefined
  private disposers: (() => void)[] = []

  constructor(
    readonly props: GameRoomProps,
    private readonly page?: RouteEntry,
  ) {
    this.game = props.game ?? {}
    this.title = this.game.gameName || S.current.game
    this.groupId = props.groupId
    this.parentGroupId = props.parentGroupId ?? ''
    this.scene = new GameScene(this.game.gameBackgroundImage)
    makeObservable(this, {
      title: observable,
      introduction: observable,
      creationStatus: observable,
      groupGameState: observable,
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
    const isAwaited =
      this.conversation && this.groupGameState === 'notStarted' && this.gameIdentity === 'host'
    return isAwaited ? 'inProgress' : this.groupGameState
  }

  /** Whoever was the host may leave, and another player is it from then on. */
  get gameIdentity(): GameIdentity {
    if (!this.conversation || this.isNewGroup) return 'host'
    const { group, userId } = this.conversation
    return group.extension.owner_user?.user_id === userId ? 'host' : 'player'
  }

  /** The group was made by an older version of the game, or waits for a friend of the user. */
  get lockReason(): 'oldVersion' | 'experience' | undefined {
    const extension: GroupExtension = this.conversation?.group.extension ?? {}
    if (extension.is_new_version === false) return 'oldVersion'
    const isWaiting = extension.is_game_exp_group && extension.is_game_exp_group_unlocked === false
    return isWaiting && !this.isUnlocked && !this.isNewGroup && !this.showStartAnimation
      ? 'experience'
      : undefined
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
    this.updateAudioInterruptions()
    const { gameBgm, gameOpeningAnimation, gameBackgroundImage } = this.game
    this.scene.playMusic(gameBgm)
    if (gameOpeningAnimation) void this.scene.showBackground(gameOpeningAnimation, true)
    else void this.scene.showBackground(gameBackgroundImage)
    void GlobalNetUtils.onRequestUserRemaining()
    this.disposers = [
      reaction(
        () => [this.isCoveredByPage, this.isUserTalking],
        () => this.updateAudioInterruptions(),
        { equals: compareStructural },
      ),
      appLifecycle.observe(() => this.updateAudioInterruptions()),
      trackVisibleTime(this.page, reportPageUsage('group_message')),
      // Another tab has turned teen mode on, or only the group itself says what is played there.
      reaction(
        () => GameLauncher.isBlockedByTeenMode(this.game),
        (isWithheld) => isWithheld && this.closeForTeenMode(),
      ),
    ]
    if (this.groupId) this.startConversation()
    else void this.createGame()
  }

  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    for (const end of this.disposers) end()
    this.replySuggestions.clearReplies()
    this.scene.close()
    this.conversation?.close()
    if (this.groupId)
      this.trackEvent(AnalyticEvent.gamePageDuration, { group_id: this.groupId, page_out: nowInSeconds() })
    if (!this.isReplaced) gameSound.deactivateScene(this.scene)
    void this.discardNextGame()
  }

  /** Makes the group in which the game is played, and tells meanwhile what it is about. */
  async createGame({ isRepeated = false } = {}): Promise<void> {
    const { gameId, parentGroupId } = this
    if (!gameId || this.creationStatus === 'running') return
    this.set({ creationStatus: 'running' })
    const introduction = this.showIntroduction()
    let creationStatus: 'failed' | 'lost' = 'failed'
    const made = await GameLauncher.createOrResumeGame({
      gameId,
      parentGroupId,
      canResume: this.props.pushType !== 1,
      // Whoever has left is led nowhere any more.
      beforeUpgradePrompt: () => (this.isClosed ? new Promise(() => {}) : this.leave()),
      onNoResponse: () => {
        creationStatus = 'lost'
        if (!isRepeated) showFailToast(S.current.systemBusyPleaseTryAgain)
      },
    })
    if (this.isClosed) return
    if (!made?.third_chat_group_id) return this.set({ creationStatus })
    this.groupId = made.third_chat_group_id
    this.shareCode = made.game_group_share_code
    if (introduction.spoken) playedVoices.add(this.groupId, introduction.spoken)
    this.isNewGroup = !made.isResumed
    this.startConversation()
  }

  leave(): void {
    if (this.page) navigator.remove(this.page)
  }

  /** The same game from its beginning, in a group of its own. */
  async restart({ isInParentGroup = true } = {}): Promise<void> {
    vibration.vibrate(40)
    await new Promise((resolve) => setTimeout(resolve, restartDelay))
    this.replaceWithRoom('', isInParentGroup ? this.joinedParentGroupId : '')
  }

  async sendReply(text: string): Promise<void> {
    this.replySuggestions.clearReplies()
    await this.conversation?.composer.sendText(text)
  }

  typeFreely(): void {
    this.replySuggestions.clearReplies()
    this.conversation?.composer.focusTextField()
  }

  /** A tap beside everything puts away what is open. */
  dismissPopups(): void {
    this.replySuggestions.hideHelpMeReplies()
    this.conversation?.composer.dismiss()
  }

  replyForMe({ imMessageId = '' }: GroupChatMessageModel): void {
    this.newestMessageBeforeHelp = this.conversation?.controller.messageList[0]
    void this.replySuggestions.fetchHelpMeReplies(this.gameId, this.groupId, imMessageId)
  }

  handleInviteAction(action: GameInviteAction, message: GroupChatMessageModel): void {
    void this.conversation?.controller.deleteLocalMessage(message)
    const event = action === 'invite' ? AnalyticEvent.gameInviteChosen : AnalyticEvent.gameContinueChosen
    this.trackEvent(event)
    if (action === 'invite') this.openSettings('share')
    if (action === 'createCharacter') openCharacterCreator(AnalyticEvent.avatarGamePopupClick)
  }

  shouldAnimateIn(message: GroupChatMessageModel): boolean {
    const isNew = performance.now() - this.lastMessageAt < 1000
    return isNew && message === this.conversation?.controller.messageList[0]
  }

  /** How loud it is, and how friends come here. */
  openSettings(pageType: GameSettingsSharePageType = 'settings'): void {
    this.conversation?.composer.dismiss()
    if (pageType === 'settings') this.trackEvent(AnalyticEvent.gameRoomSetting)
    // Other apps open only right after a tap: it has to be known by then. The next game is made only when it is wanted.
    if (!this.isOver) void this.fetchOwnShareCode()
    void gameSettingsSheet.open({
      ...this.settingsSheetProps,
      pageType,
      getShareCode: () => (this.isOver ? this.nextGame?.game_group_share_code : this.shareCode),
      fetchShareCode: () => this.fetchShareCode(),
      onRestart: () => void this.restart({ isInParentGroup: this.isOver }),
      // When the story is over, the user waits for their friends in a new one.
      onShared: () => {
        if (!this.nextGame) return
        this.isNextGameShared = true
        this.replaceWithRoom(this.nextGame.third_chat_group_id, this.joinedParentGroupId)
      },
    })
  }

  invite(from: AnalyticEvent = AnalyticEvent.gameInvite): void {
    this.trackEvent(from)
    this.openSettings('share')
  }

  endStartAnimation(): void {
    if (this.isClosed) return
    this.set({ showStartAnimation: false, groupGameState: 'inProgress' })
  }

  /** Another page lies over the game, or a picture or film in full. Sheets leave the stage in sight. */
  private get isCoveredByPage(): boolean {
    const { stack } = navigator
    const above = this.page ? stack.slice(stack.indexOf(this.page) + 1) : []
    return above.some(({ kind, name }) => kind === 'page' || name === '/MediaPreviewDialog')
  }

  private get isUserTalking(): boolean {
    return this.conversation?.composer.pushToTalk.isOpen === true
  }

  private get settingsSheetProps() {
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
  private showIntroduction(): { spoken: string } {
    const introduction = { spoken: '' }
    void ask(getGameInfo, { game_id: this.gameId }).then(({ data }) => {
      const game = data?.success && data.data?.game_info
      if (!game || this.isClosed || this.conversation) return
      this.set({ title: game.gameName || this.title, introduction: game.gameIntro ?? '' })
      introduction.spoken = game.gameIntroTts?.uri ?? ''
      if (introduction.spoken) VoicePlayerManagerMulti.instance.appendPlaylist([introduction.spoken])
    })
    return introduction
  }

  /** Of this game, or of the next one when this one is over. */
  private async fetchShareCode(): Promise<string> {
    const code = await (this.isOver ? this.fetchNextGameShareCode() : this.fetchOwnShareCode())
    if (code === '') showFailToast(S.current.oopsTheNetworkJustDroppedTryAgain)
    return code ?? ''
  }

  private async fetchOwnShareCode(): Promise<string> {
    this.shareCode ||= await fetchGroupShareCode(this.groupId)
    return this.shareCode
  }

  /** Undefined when there is no such game: the user has been told why. */
  private async fetchNextGameShareCode(): Promise<string | undefined> {
    const { gameId, joinedParentGroupId: parentGroupId } = this
    this.nextGame ??= await GameLauncher.createOrResumeGame({ gameId, parentGroupId, isForInviting: true })
    if (this.isClosed) void this.discardNextGame()
    if (this.nextGame)
      this.nextGame.game_group_share_code ||= await fetchGroupShareCode(this.nextGame.third_chat_group_id)
    return this.nextGame?.game_group_share_code
  }

  /**
   * Where nobody was invited, the card of the game would go on leading to "Waiting for your friend". Its group stays, and
   * the first friend brings it back: a link may have gone out all the same.
   */
  private async discardNextGame(): Promise<void> {
    if (!this.nextGame || this.isNextGameShared) return
    const group = await fetchNewGroup(this.nextGame.third_chat_group_id)
    // One that is announced in a group has begun.
    if (group?.extension.is_game_exp_group_unlocked !== false) return
    await locator.maybeFind(AgoraLogic)?.deleteConversation(group.imGroupId, { deleteMessages: false })
  }

  /** Players who came by a link aren't in the group where the game was started: they can't announce another one there. */
  private get joinedParentGroupId(): ImGroupId {
    const { conversationList } = locator.find(AgoraLogic)
    return conversationList.find(({ imGroupId }) => imGroupId === this.parentGroupId)?.imGroupId ?? ''
  }

  /** The music of a room that is replaced goes on in the next one. */
  private updateAudioInterruptions(): void {
    if (this.isReplaced) return
    const isHidden = appLifecycle.state === 'paused' || this.isCoveredByPage
    this.scene.setInterruptions({ isHidden, isUserTalking: this.isUserTalking })
  }

  private set(change: Partial<GameRoom>): void {
    runInAction(() => Object.assign(this, change))
  }

  private trackEvent(event: AnalyticEvent, more: object = {}): void {
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: this.gameId, ...more })
  }

  private startConversation(): void {
    const { groupId, isNewGroup } = this
    const group = locator.find(AgoraLogic).getGroup(groupId)
    const conversation = new GameConversation(group, this, this.page)
    const isFollowing = !isNewGroup && this.props.pushType === 1
    this.trackEvent(AnalyticEvent.gamePageDuration, { group_id: groupId, page_in: nowInSeconds() })
    // What the group itself says comes after this.
    this.set({
      conversation,
      creationStatus: 'none',
      groupGameState: 'inProgress',
      showStartAnimation: isFollowing,
    })
    if (isFollowing) setTimeout(() => this.endStartAnimation(), countdownMs)
    this.disposers.push(
      openConversations.add({ imGroupId: groupId, isGame: true }),
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        if (message.conversationId === groupId) this.handleGameMessage(message)
      }),
    )
    this.applyGroupExtension(group.extension)
    void this.watchConversation(conversation, isFollowing)
    void fetchNewGroup(groupId).then((group) => {
      if (group && !this.isClosed) this.applyGroupExtension(group.extension)
    })
  }

  /** Goes on where the story stands, which a phone without a connection learns later. */
  private async watchConversation(conversation: GameConversation, isReadOut: boolean): Promise<void> {
    const { composer, controller, userId } = conversation
    const { history } = controller
    const stopWaiting = when(
      // The first messages are listed before the films among all of them are known.
      () => controller.messageList.length > 0 && !history.isLoadingHistory,
      () => {
        const made = history.gameMultimodalMessages.flatMap(({ uri = '' }) => (isVideo(uri) ? uri : []))
        this.scene.generatedMedia.enqueue(made.reverse())
      },
    )
    const stopOffering = reaction(
      () => findOpenQuestion(controller.messageList, userId),
      (question) => {
        if (question === 'answered') return this.replySuggestions.clearReplies()
        const isWriting = composer.hasText && composer.field.isFocused
        if (!this.isOver)
          this.replySuggestions.offerPresetReplies(question?.preset_replies ?? {}, { isWriting })
      },
    )
    const isHelped = (message: GroupChatMessageModel) => message === this.newestMessageBeforeHelp
    const stopHelping = reaction(
      () =>
        this.replySuggestions.showHelpMeReply &&
        findOpenQuestion(controller.messageList, userId, isHelped) === 'answered',
      (isTooLate) => isTooLate && this.replySuggestions.hideHelpMeReplies(),
    )
    const stopSkipping = reaction(
      () => isSentBy(userId, controller.messageList[0]),
      // Whoever answers has read what was still to be read out.
      (hasAnswered) => hasAnswered && VoicePlayerManagerMulti.instance.skipAll(),
    )
    this.disposers.push(stopWaiting, stopOffering, stopHelping, stopSkipping)
    await conversation.open({ isReadOut })
  }

  private applyGroupExtension(extension: GroupExtension): void {
    const { game_info, game_status, parent_agora_group_id: parent } = extension
    if (!isNull(parent)) this.parentGroupId = parent
    if (game_status !== undefined && !this.showStartAnimation)
      this.set({ groupGameState: gameStateFromStatus(game_status) })
    if (this.isOver) this.replySuggestions.clearReplies()
    if (game_info) {
      const game = { ...this.game, ...game_info }
      this.set({ game, title: game.gameName || this.title })
      this.scene.fallbackImage = game.gameBackgroundImage ?? ''
    }
    const { gameBgm, gameBackgroundImage } = this.game
    const { game_background_attachment: background, game_bgm_attachment: music } = extension
    if (isNull(background)) this.scene.showInitialBackground(gameBackgroundImage)
    else void this.scene.showBackground(background)
    this.scene.playMusic(isNull(music) ? gameBgm : music)
  }

  private handleGameMessage({ body }: ImMessage): void {
    this.lastMessageAt = performance.now()
    const said = GameMessageModel.read(parseJson(body.params.app_data))
    if (body.event !== 'group_chat' || !said) return
    const event = said.game_event_dict?.event_key
    if (event === 'sound_effect') this.scene.playSoundEffect(said.sound_effect?.audio_preview_url)
    if (event === 'game_aigc_generated') this.showGeneratedMedia(said.output_params?.uri)
    if (event === 'game_transition') this.scene.startChapter(said.chapter_info)
    if (event === 'game_finished') {
      this.set({ groupGameState: 'finished' })
      this.replySuggestions.clearReplies()
    }
    if (event === 'game_unlocked') this.set({ isUnlocked: true })
    if (['add_members_self', 'quit_group'].includes(said.notification_type ?? ''))
      void this.conversation?.controller.members.getGroupMembers()
  }

  private closeForTeenMode(): void {
    gameSettingsSheet.close()
    playerOnlineSheet.close()
    this.leave()
    GameLauncher.showTeenModeBlock(this.game)
  }

  /** It comes over everything, whatever the user was looking at. */
  private showGeneratedMedia(url = ''): void {
    if (!url) return
    this.conversation?.composer.dismiss()
    eventBus.fire('media_review_page_close')
    this.scene.showGeneratedMedia(url)
  }

  /** To the room of a game that is already there, or of a new one. */
  private replaceWithRoom(groupId: ImGroupId, parentGroupId: ImGroupId): void {
    if (!this.gameId || this.isClosed || navigator.top !== this.page) return
    // Another tap may have been quicker, and each new game costs something.
    ClickGuard.run(() => {
      if (this.isReplaced) return
      this.isReplaced = true
      void GameLauncher.open({ game: this.game, groupId, parentGroupId, pushType: 1 })
    })
  }
}

async function fetchGroupShareCode(third_chat_group_id: ImGroupId): Promise<string> {
  const { data } = await ask(getGroupInfo, { third_chat_group_id })
  return data?.data?.share_code ?? ''
}

const nowInSeconds = () => Math.trunc(Date.now() / 1000)
