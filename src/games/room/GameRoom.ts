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
import { createPageUsageReporter } from '../../core/createPageUsageReporter'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { ClickGuard } from '../../core/feedback/ClickGuard'
import { showFailToast } from '../../core/feedback/toastUtil'
import { isNull } from '../../core/format/isNull'
import { isVideo } from '../../core/format/isVideo'
import { parseJson } from '../../core/json/Codec'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { trackVisibleTime } from '../../core/navigator/trackVisibleTime'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { fetchJoinedGroup } from '../../im/fetchJoinedGroup'
import { S } from '../../l10n/S'
import type { Game } from '../../model/game/Game'
import { GameMessageModel } from '../../model/game/GameMessageModel'
import { type GameModel, getGameInfo } from '../../model/game/gameEndpoints'
import {
  type GameIdentity,
  type GameSettingsSharePageType,
  type GameState,
  gameStateFromStatus,
} from '../../model/game/gameStates'
import type { GroupExtension } from '../../model/group/GroupExtension'
import { getGroupInfo } from '../../model/group/groupEndpoints'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { ImMessage } from '../../platform/im/ImClient'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { vibration } from '../../platform/vibration/vibration'
import { GameLauncher } from '../../routes/GameLauncher'
import { openConversations } from '../../routes/openConversations'
import { openGameAvatarPage } from '../../routes/openGameAvatarPage'
import type { GameRoomProps } from '../../routes/pages'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { playedGameVoices } from '../../voice/playedGameVoices'
import { VoicePlayerManagerMulti } from '../../voice/VoicePlayerManagerMulti'
import { gameAudioMixer } from '../GameAudioMixer'
import { gameSettingsSheet, playerListSheet } from '../pages'
import { GameConversation } from './GameConversation'
import { GameSceneMedia } from './GameSceneMedia'
import { getQuestionState, isSentBy } from './getQuestionState'
import { ReplySuggestions } from './ReplySuggestions'

const countdownMs = 4000
/** Lets the user see that the tap has worked before the page changes. */
const restartDelay = 300

/** Controller of an open game. After anything asynchronous, check `isClosed`. */
export class GameRoom implements GameActions {
  title: string
  /** Shown while the game is being created. */
  introduction = ''
  /** `lost` if there was no response. The request is then repeated when the connection is back. */
  creationStatus: 'none' | 'running' | 'failed' | 'lost' = 'none'

  /** The state stored in the game's group. Use `gameState` for what the user sees. */
  groupGameState: GameState = 'notStarted'
  showStartAnimation = false
  /** True once a friend has joined a game that waited for one. The group's own data may be updated later. */
  isUnlocked = false

  /** Gets more complete as the group's data arrives. */
  game: Game
  conversation: GameConversation | undefined
  shareCode = ''
  readonly scene: GameSceneMedia
  readonly replySuggestions = new ReplySuggestions()

  private groupId: ImGroupId
  private parentGroupId: ImGroupId
  /** After the end, friends are invited to this new game. Only one is created, because each game costs credits. */
  private nextGame: GameModel | undefined
  /** True if the user has invited friends to the next game and waits for them there. */
  private isNextGameShared = false
  private isClosed = true
  /** True once another game has taken the place of this one and continues its music. */
  private isReplaced = false
  /** True if the group was created for this room, and not resumed. */
  private isNewGroup = false
  /** When the last message arrived while the game was open. */
  private lastMessageAt = Number.NEGATIVE_INFINITY
  /** The newest message at the time when the user requested suggested replies. */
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
    this.scene = new GameSceneMedia(this.game.gameBackgroundImage)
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

  /** True while the messages and the composer are available. */
  get isGameLive(): boolean {
    return this.conversation !== undefined && !this.showStartAnimation
  }

  /** Players wait for the host to start the game, but the host can play right away. */
  get gameState(): GameState {
    const canHostPlay =
      this.conversation && this.groupGameState === 'notStarted' && this.gameIdentity === 'host'
    return canHostPlay ? 'inProgress' : this.groupGameState
  }

  /** If the host leaves, another player becomes the host. */
  get gameIdentity(): GameIdentity {
    if (!this.conversation || this.isNewGroup) return 'host'
    const { group, userId } = this.conversation
    return group.extension.owner_user?.user_id === userId ? 'host' : 'player'
  }

  /** Set if the game was created by an older version, or waits for a friend of the user ("experience"). */
  get lockReason(): 'oldVersion' | 'experience' | undefined {
    const extension: GroupExtension = this.conversation?.group.extension ?? {}
    if (extension.is_new_version === false) return 'oldVersion'
    const isWaitingForFriend = extension.is_game_exp_group && extension.is_game_exp_group_unlocked === false
    return isWaitingForFriend && !this.isUnlocked && !this.isNewGroup && !this.showStartAnimation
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
    if (gameOpeningAnimation) void this.scene.showBackground(gameOpeningAnimation, { isVideoUrl: true })
    else void this.scene.showBackground(gameBackgroundImage)
    void GlobalNetUtils.onRequestUserRemaining()
    this.disposers = [
      reaction(
        () => [this.isCoveredByPage, this.isUserTalking],
        () => this.updateAudioInterruptions(),
        { equals: compareStructural },
      ),
      appLifecycle.observe(() => this.updateAudioInterruptions()),
      trackVisibleTime(this.page, createPageUsageReporter('group_message')),
      // Teen mode may be turned on in another tab, and sometimes only the group's data tells which game this is.
      reaction(
        () => GameLauncher.isBlockedByTeenMode(this.game),
        (isBlocked) => isBlocked && this.closeForTeenMode(),
      ),
    ]
    if (this.groupId) this.startConversation()
    else void this.createGame()
  }

  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    for (const dispose of this.disposers) dispose()
    this.replySuggestions.clearReplies()
    this.scene.close()
    this.conversation?.close()
    if (this.groupId)
      this.trackEvent(AnalyticEvent.gamePageDuration, { group_id: this.groupId, page_out: nowInSeconds() })
    if (!this.isReplaced) gameAudioMixer.deactivateScene(this.scene)
    void this.discardNextGame()
  }

  /**
   * Creates the game's group, and shows the introduction in the meantime. `isAutoRetry` hides the error if there is no
   * response again.
   */
  async createGame({ isAutoRetry = false } = {}): Promise<void> {
    const { gameId, parentGroupId } = this
    if (!gameId || this.creationStatus === 'running') return
    this.set({ creationStatus: 'running' })
    const introduction = this.showIntroduction()
    let creationStatus: 'failed' | 'lost' = 'failed'
    const createdGame = await GameLauncher.createOrResumeGame({
      gameId,
      parentGroupId,
      canResume: !this.replacesAnotherGame,
      // If the user has left, a promise that never resolves keeps the upgrade page from opening.
      beforeUpgradePrompt: () => (this.isClosed ? new Promise(() => {}) : this.leave()),
      onNoResponse: () => {
        creationStatus = 'lost'
        if (!isAutoRetry) showFailToast(S.current.systemBusyPleaseTryAgain)
      },
    })
    if (this.isClosed) return
    if (!createdGame?.third_chat_group_id) return this.set({ creationStatus })
    this.groupId = createdGame.third_chat_group_id
    this.shareCode = createdGame.game_group_share_code
    // The introduction is already playing. Don't play it again when the game is reopened.
    if (introduction.voiceUrl) playedGameVoices.add(this.groupId, introduction.voiceUrl)
    this.isNewGroup = !createdGame.isResumed
    this.startConversation()
  }

  leave(): void {
    if (this.page) navigator.remove(this.page)
  }

  /** Starts the same game from the beginning, in a new group. `isInParentGroup` announces it in the parent group. */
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

  /** Called when the user taps the background. */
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
    if (action === 'createCharacter') openGameAvatarPage(AnalyticEvent.avatarGamePopupClick)
  }

  shouldAnimateIn(message: GroupChatMessageModel): boolean {
    const isNew = performance.now() - this.lastMessageAt < 1000
    return isNew && message === this.conversation?.controller.messageList[0]
  }

  /** Opens the sound settings and the ways to invite friends. */
  openSettings(pageType: GameSettingsSharePageType = 'settings'): void {
    this.conversation?.composer.dismiss()
    if (pageType === 'settings') this.trackEvent(AnalyticEvent.gameRoomSetting)
    // Prefetch the share code, because browsers only open other apps right after a tap. Once the game is over, friends
    // are invited to the next one, which isn't created before it's needed, because it costs credits.
    if (!this.isOver) void this.fetchOwnShareCode()
    void gameSettingsSheet.open({
      ...this.settingsSheetProps,
      pageType,
      getShareCode: () => (this.isOver ? this.nextGame?.game_group_share_code : this.shareCode),
      fetchShareCode: () => this.fetchShareCode(),
      onRestart: () => void this.restart({ isInParentGroup: this.isOver }),
      // Once the game is over, the user waits for their friends in the next one.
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

  /** True if another page or a full-screen image or video covers the game. Sheets leave it visible. */
  private get isCoveredByPage(): boolean {
    const { stack } = navigator
    const above = this.page ? stack.slice(stack.indexOf(this.page) + 1) : []
    return above.some(({ kind, name }) => kind === 'page' || name === '/MediaPreviewDialog')
  }

  /** True if this game was opened in place of another one. */
  private get replacesAnotherGame(): boolean {
    return this.props.pushType === 1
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

  /** Shows the introduction and reads it aloud. The result's `voiceUrl` is set as soon as its voice is queued. */
  private showIntroduction(): { voiceUrl: string } {
    const introduction = { voiceUrl: '' }
    void ask(getGameInfo, { game_id: this.gameId }).then(({ data }) => {
      const game = data?.success && data.data?.game_info
      if (!game || this.isClosed || this.conversation) return
      this.set({ title: game.gameName || this.title, introduction: game.gameIntro ?? '' })
      introduction.voiceUrl = game.gameIntroTts?.uri ?? ''
      if (introduction.voiceUrl) VoicePlayerManagerMulti.instance.appendPlaylist([introduction.voiceUrl])
    })
    return introduction
  }

  /** The code of this game, or of the next one if this one is over. Empty if there was an error, which the user sees. */
  private async fetchShareCode(): Promise<string> {
    const code = await (this.isOver ? this.fetchNextGameShareCode() : this.fetchOwnShareCode())
    if (code === '') showFailToast(S.current.oopsTheNetworkJustDroppedTryAgain)
    return code ?? ''
  }

  private async fetchOwnShareCode(): Promise<string> {
    this.shareCode ||= await fetchGroupShareCode(this.groupId)
    return this.shareCode
  }

  /** Undefined if the next game couldn't be created. The user has already seen the reason. */
  private async fetchNextGameShareCode(): Promise<string | undefined> {
    const { gameId, joinedParentGroupId: parentGroupId } = this
    this.nextGame ??= await GameLauncher.createOrResumeGame({ gameId, parentGroupId, isForInviting: true })
    if (this.isClosed) void this.discardNextGame()
    if (this.nextGame)
      this.nextGame.game_group_share_code ||= await fetchGroupShareCode(this.nextGame.third_chat_group_id)
    return this.nextGame?.game_group_share_code
  }

  /**
   * Removes the next game from the chats if nobody was invited, because its card would keep opening "Waiting for your
   * friend". The group still exists and returns when a friend joins, as a link may have been shared after all.
   */
  private async discardNextGame(): Promise<void> {
    if (!this.nextGame || this.isNextGameShared) return
    const group = await fetchJoinedGroup(this.nextGame.third_chat_group_id)
    // Games that were announced in a group have already started.
    if (group?.extension.is_game_exp_group_unlocked !== false) return
    await locator.maybeFind(AgoraLogic)?.deleteConversation(group.imGroupId, { deleteMessages: false })
  }

  /** Empty if the user has joined by link and isn't in the parent group. They can't announce another game there. */
  private get joinedParentGroupId(): ImGroupId {
    const { conversationList } = locator.find(AgoraLogic)
    return conversationList.find(({ imGroupId }) => imGroupId === this.parentGroupId)?.imGroupId ?? ''
  }

  /** Leaves the audio alone once the game is being replaced, because the next one continues the music. */
  private updateAudioInterruptions(): void {
    if (this.isReplaced) return
    const isHidden = appLifecycle.state === 'paused' || this.isCoveredByPage
    this.scene.setInterruptions({ isHidden, isUserTalking: this.isUserTalking })
  }

  private set(change: Partial<GameRoom>): void {
    runInAction(() => Object.assign(this, change))
  }

  private trackEvent(event: AnalyticEvent, params: object = {}): void {
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: this.gameId, ...params })
  }

  private startConversation(): void {
    const { groupId, isNewGroup } = this
    const group = locator.find(AgoraLogic).getGroup(groupId)
    const conversation = new GameConversation(group, this, this.page)
    const startsWithCountdown = !isNewGroup && this.replacesAnotherGame
    this.trackEvent(AnalyticEvent.gamePageDuration, { group_id: groupId, page_in: nowInSeconds() })
    // The group's own data is applied below.
    this.set({
      conversation,
      creationStatus: 'none',
      groupGameState: 'inProgress',
      showStartAnimation: startsWithCountdown,
    })
    if (startsWithCountdown) setTimeout(() => this.endStartAnimation(), countdownMs)
    this.disposers.push(
      openConversations.add({ imGroupId: groupId, isGame: true }),
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        if (message.conversationId === groupId) this.handleGameMessage(message)
      }),
    )
    this.applyGroupExtension(group.extension)
    void this.openConversation(conversation, startsWithCountdown)
    void fetchJoinedGroup(groupId).then((group) => {
      if (group && !this.isClosed) this.applyGroupExtension(group.extension)
    })
  }

  /**
   * Opens the conversation. Shows the generated videos and suggested replies that its messages contain, even if they
   * arrive later, because the phone is offline.
   */
  private async openConversation(conversation: GameConversation, isReadAloud: boolean): Promise<void> {
    const { composer, controller, userId } = conversation
    const { history } = controller
    const stopWaitingForVideos = when(
      // The first messages are listed before the generated videos are known.
      () => controller.messageList.length > 0 && !history.isLoadingHistory,
      () => {
        const videoUrls = history.gameMultimodalMessages.flatMap(({ uri = '' }) => (isVideo(uri) ? uri : []))
        this.scene.generatedMedia.enqueue(videoUrls.reverse())
      },
    )
    const stopOfferingReplies = reaction(
      () => getQuestionState(controller.messageList, userId),
      (question) => {
        if (question === 'answered') return this.replySuggestions.clearReplies()
        const isWriting = composer.hasText && composer.field.isFocused
        if (!this.isOver)
          this.replySuggestions.offerPresetReplies(question?.preset_replies ?? {}, { isWriting })
      },
    )
    const wasNewestBeforeHelp = (message: GroupChatMessageModel) => message === this.newestMessageBeforeHelp
    const stopHidingHelp = reaction(
      () =>
        this.replySuggestions.showHelpMeReply &&
        getQuestionState(controller.messageList, userId, wasNewestBeforeHelp) === 'answered',
      (isAnswered) => isAnswered && this.replySuggestions.hideHelpMeReplies(),
    )
    const stopSkippingVoices = reaction(
      () => isSentBy(userId, controller.messageList[0]),
      // Users who answer have already read the messages whose voices are still queued.
      (hasAnswered) => hasAnswered && VoicePlayerManagerMulti.instance.skipAll(),
    )
    this.disposers.push(stopWaitingForVideos, stopOfferingReplies, stopHidingHelp, stopSkippingVoices)
    await conversation.open({ isReadAloud })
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
    const message = GameMessageModel.read(parseJson(body.params.app_data))
    if (body.event !== 'group_chat' || !message) return
    const event = message.game_event_dict?.event_key
    if (event === 'sound_effect') this.scene.playSoundEffect(message.sound_effect?.audio_preview_url)
    if (event === 'game_aigc_generated') this.showGeneratedMedia(message.output_params?.uri)
    if (event === 'game_transition') this.scene.startChapter(message.chapter_info)
    if (event === 'game_finished') {
      this.set({ groupGameState: 'finished' })
      this.replySuggestions.clearReplies()
    }
    if (event === 'game_unlocked') this.set({ isUnlocked: true })
    const haveMembersChanged = ['add_members_self', 'quit_group'].includes(message.notification_type ?? '')
    if (haveMembersChanged) void this.conversation?.controller.members.getGroupMembers()
  }

  private closeForTeenMode(): void {
    gameSettingsSheet.close()
    playerListSheet.close()
    this.leave()
    GameLauncher.showNoticeIfBlockedByTeenMode(this.game)
  }

  /** Shows an image or video that was generated for the story, and closes anything that would cover it. */
  private showGeneratedMedia(url = ''): void {
    if (!url) return
    this.conversation?.composer.dismiss()
    eventBus.fire('media_review_page_close')
    this.scene.showGeneratedMedia(url)
  }

  /** Opens another game in place of this one. Creates a new game if `groupId` is empty. */
  private replaceWithRoom(groupId: ImGroupId, parentGroupId: ImGroupId): void {
    if (!this.gameId || this.isClosed || navigator.top !== this.page) return
    // Ignore a double tap, because each new game costs credits.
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
