import { computed, makeObservable, observable, observableRef, reaction, runInAction, when } from 'mobx'
import type { GameActions, GameInviteAction } from '../../conversation/Conversation'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { DeviceUtil } from '../../core/DeviceUtil'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { isVideo } from '../../core/format/isVideo'
import { valueIn } from '../../core/json/Codec'
import { navigator } from '../../core/navigator/Navigator'
import { whileInSight } from '../../core/navigator/whileInSight'
import { reportPageUsage } from '../../core/reportPageUsage'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { fetchNewGroup } from '../../im/fetchNewGroup'
import { type ChapterInfo, GameMessageModel, type PresetReplies } from '../../model/game/GameMessageModel'
import { GroupExtendGameInfo } from '../../model/game/GroupExtendGameInfo'
import type { GameModel } from '../../model/game/gameCalls'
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
import { fileCache } from '../../platform/files/FileCache'
import type { ImMessage } from '../../platform/im/ImClient'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { vibration } from '../../platform/vibration/vibration'
import { createCharacter } from '../../routes/createCharacter'
import { type GameRoomProps, groupChatGamePage } from '../../routes/pages'
import { playedVoices } from '../../voice/playedVoices'
import { VoicePlayerManagerMulti } from '../../voice/VoicePlayerManagerMulti'
import { gameSound } from '../GameSound'
import { groupGameLogic } from '../GroupGameLogic'
import { gameSettingsSheet } from '../pages'
import { reqCreateGameGroup } from '../reqCreateGameGroup'
import { GameConversation } from './GameConversation'
import { MadeMedia } from './MadeMedia'
import { questionIn } from './questionIn'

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
  creation: 'none' | 'running' | 'failed' = 'none'
  /** The address of the picture behind the story; also there while a film lies over it. */
  background: string
  hasFilm = false

  gameState: GameState = 'notStarted'
  gameIdentity: GameIdentity = 'host'
  showStartAnimation = false
  /** The group was made by an older version of the game, or waits for a friend of the user. */
  lock: 'oldVersion' | 'experience' | undefined

  presetReplies: readonly string[] = []
  isPresetForced = false
  showHintChips = false
  showHelpMeReply = false

  gameInfo: GroupExtendGameInfo | undefined
  conversation: GameConversation | undefined
  shareCode = ''
  readonly media = new MadeMedia({
    onPicture: (url) => {
      if (this.chapterOf.get(url) === this.chapter) void this.showBackground(url)
    },
    onFilm: (film) => gameSound.setMadeFilm(film),
  })

  private groupId: ImGroupId
  private parentGroupId: ImGroupId
  private isClosed = true
  /** Another room has taken its place, and its music. */
  private isReplaced = false
  private isExperienceLocked = false
  private wantedBackground = ''
  /** Counts them, so that a picture that had to wait doesn't change the scene of the next one. */
  private chapter = 0
  private readonly chapterOf = new Map<string, number>()
  private helpMeReplyMessageId = ''
  /** When something was told last, while the room was open. */
  private toldAt = Number.NEGATIVE_INFINITY
  private endings: (() => void)[] = []

  constructor(readonly wish: GameRoomProps) {
    this.title = wish.title
    this.groupId = wish.groupId
    this.parentGroupId = wish.parentGroupId ?? ''
    this.background = wish.gameBgIcon ?? ''
    makeObservable(this, {
      title: observable,
      introduction: observable,
      creation: observable,
      background: observable,
      hasFilm: observable,
      gameState: observable,
      gameIdentity: observable,
      showStartAnimation: observable,
      lock: observable,
      presetReplies: observableRef,
      isPresetForced: observable,
      showHintChips: observable,
      showHelpMeReply: observable,
      gameInfo: observableRef,
      conversation: observableRef,
      isGameLive: computed,
    })
  }

  /** There is a story to be read, and to be answered. */
  get isGameLive(): boolean {
    return this.conversation !== undefined && !this.showStartAnimation
  }

  get isOver(): boolean {
    return this.gameState === 'finished'
  }

  get gameId(): string {
    return this.gameInfo?.game_id ?? this.wish.gameId ?? ''
  }

  open(): void {
    this.isClosed = false
    gameSound.enter(this)
    gameSound.playMusic(this.wish.gameBgMusic ?? '')
    void this.showBackground(this.wish.gameBgVideo || this.background)
    void groupGameLogic().fetchUserCredits()
    this.endings = [
      reaction(isCovered, (isCovered) => gameSound.set({ isCovered })),
      appLifecycle.observe((state) => gameSound.set({ isCovered: state === 'paused' || isCovered() })),
      whileInSight(groupChatGamePage.name, reportPageUsage('group_message')),
    ]
    if (this.groupId) this.enter({ isNew: false })
    else void this.create()
  }

  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    for (const end of this.endings) end()
    this.media.close()
    this.conversation?.close()
    if (this.groupId) this.report(AnalyticEvent.gamePageDuration, { page_out: now() })
    if (this.isReplaced) return
    gameSound.leave(this)
    groupGameLogic().set({ gameModel: undefined, gameData: undefined, helpMeReplyList: [] })
  }

  /** Makes the group in which the game is played, and tells meanwhile what it is about. */
  async create(): Promise<void> {
    const games = groupGameLogic()
    const { gameId } = this
    if (!gameId) return
    this.set({ creation: 'running' })
    let spoken = ''
    void games.getGameInfo(gameId).then(() => {
      if (this.isClosed || this.conversation) return
      const game = games.gameData?.game_info
      this.set({ title: game?.game_name || this.title, introduction: game?.game_intro ?? '' })
      spoken = game?.game_intro_tts?.uri ?? ''
      if (spoken) VoicePlayerManagerMulti.instance.appendPlaylist([spoken])
    })
    const isMade = await games.getCreateGameGroup(gameId, this.parentGroupId, () =>
      // Whoever has left is led nowhere any more.
      this.isClosed ? new Promise(() => {}) : this.leave(),
    )
    if (this.isClosed) return
    const group = games.gameModel
    if (!isMade || !group?.third_chat_group_id) return this.set({ creation: 'failed' })
    this.groupId = group.third_chat_group_id
    this.shareCode = group.game_group_share_code
    if (spoken) playedVoices.add(this.groupId, spoken)
    this.enter({ isNew: true })
  }

  leave(): void {
    groupChatGamePage.close()
  }

  /** The same game from its beginning, in a group of its own. */
  async restart({ isInParentGroup = true } = {}): Promise<void> {
    vibration.vibrate(40)
    await new Promise((resolve) => setTimeout(resolve, restartDelay))
    this.moveTo('', isInParentGroup ? this.parentGroupId : '')
  }

  async answer(text: string): Promise<void> {
    this.set({ showHelpMeReply: false, showHintChips: false, presetReplies: [] })
    await this.conversation?.composer.say(text)
  }

  typeFreely(): void {
    this.set({ showHintChips: false, presetReplies: [] })
    // Once the field is there.
    requestAnimationFrame(() => this.conversation?.composer.field.focus())
  }

  /** A tap beside everything puts away what is open. */
  dismiss(): void {
    this.set({ showHelpMeReply: false, showHintChips: this.presetReplies.length > 0 })
    this.conversation?.composer.dismiss()
  }

  replyForMe({ imMessageId = '' }: GroupChatMessageModel): void {
    const games = groupGameLogic()
    if (imMessageId !== this.helpMeReplyMessageId || games.helpMeReplyList.length === 0) {
      this.helpMeReplyMessageId = imMessageId
      games.set({ helpMeReplyList: [] })
      void games.getGameHelpMeReply(this.gameId, this.groupId, imMessageId)
    }
    this.set({ showHintChips: false, showHelpMeReply: true })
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
    void gameSettingsSheet.open({
      ...this.shown,
      pageType,
      findShareCode: () => this.findShareCode(),
      onRestart: () => void this.restart({ isInParentGroup: this.gameState === 'finished' }),
    })
  }

  invite(from: AnalyticEvent = AnalyticEvent.gameInvite): void {
    this.report(from)
    this.openSettings('share')
  }

  /** The story is over: friends are invited to a new one, and the user waits for them there. */
  inviteAnew(): void {
    let made: GameModel | undefined
    void gameSettingsSheet.open({
      ...this.shown,
      pageType: 'share',
      findShareCode: async () => {
        made ??= await reqCreateGameGroup({
          gameId: this.gameId,
          gameExperience: false,
          isUserProfile: true,
          parentAgoraGroupId: this.parentGroupId,
        })
        return made?.game_group_share_code ?? ''
      },
      onRestart: () => void this.restart(),
      onShared: () => made && this.moveTo(made.third_chat_group_id, this.parentGroupId),
    })
  }

  endStartAnimation(): void {
    if (this.isClosed) return
    this.set({ showStartAnimation: false, gameState: 'inProgress' })
    if (this.isExperienceLocked) this.set({ lock: 'experience' })
  }

  private get shown() {
    const { gameInfo: game, wish } = this
    return {
      gameId: this.gameId,
      gameName: this.title,
      gameIntroduction: game?.game_intro ?? wish.gameIntroduction ?? '',
      gameSettingIcon: game?.game_setting_image ?? wish.gameSettingIcon ?? '',
      gameNum: game?.game_active_value ?? wish.gameNum ?? 0,
    }
  }

  private async findShareCode(): Promise<string> {
    if (!this.shareCode) {
      const { answer } = await ask(getGroupInfo, { third_chat_group_id: this.groupId })
      this.shareCode = answer?.data?.share_code ?? ''
    }
    return this.shareCode
  }

  private set(change: Partial<GameRoom>): void {
    runInAction(() => Object.assign(this, change))
  }

  private report(event: AnalyticEvent, more: object = {}): void {
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: this.gameId, ...more })
  }

  private enter({ isNew }: { isNew: boolean }): void {
    const { groupId } = this
    const group = locator.find(AgoraLogic).groupOf(groupId)
    const conversation = new GameConversation(group, this)
    const isFollowing = !isNew && this.wish.pushType === 1
    this.report(AnalyticEvent.gamePageDuration, { group_id: groupId, page_in: now() })
    // What the group itself says comes after this.
    this.set({
      conversation,
      creation: 'none',
      gameState: 'inProgress',
      gameIdentity: isNew ? 'host' : 'player',
      showStartAnimation: isFollowing,
    })
    if (isFollowing) setTimeout(() => this.endStartAnimation(), countdownTime)
    this.applyExtension(group.extension, isNew)
    this.endings.push(
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        if (message.conversationId === groupId) this.follow(message)
      }),
      reaction(
        () => conversation.composer.talk.isOpen,
        (isTalking) => gameSound.set({ isTalking }),
      ),
    )
    void this.read(conversation, isFollowing)
    void fetchNewGroup(groupId).then((group) => {
      if (group && !this.isClosed) this.applyExtension(group.extension, isNew)
    })
  }

  /** Goes on where the story stands, which a phone without a connection learns later. */
  private async read(conversation: GameConversation, isReadOut: boolean): Promise<void> {
    const { controller, userId } = conversation
    const { history } = controller
    const stopWaiting = when(
      // The first messages are listed before the films among all of them are known.
      () => controller.messageList.length > 0 && !history.isLoadingHistory,
      () => {
        const made = history.gameMultimodalMessages.flatMap(({ uri = '' }) => (isVideo(uri) ? uri : []))
        this.media.show(made.reverse())
      },
    )
    const stopOffering = reaction(
      () => questionIn(controller.messageList, userId),
      (question) => {
        if (question !== 'answered') return this.offer(question?.preset_replies)
        this.set({ presetReplies: [], showHintChips: false })
      },
    )
    const stopSkipping = reaction(
      () => controller.messageList[0]?.sender_user?.id === userId,
      // Whoever answers has read what was still to be read out.
      (hasAnswered) => hasAnswered && VoicePlayerManagerMulti.instance.skip(),
    )
    this.endings.push(stopWaiting, stopOffering, stopSkipping)
    await conversation.open({ isReadOut })
  }

  private applyExtension(extension: GroupExtension, isNew: boolean): void {
    const { game_info, game_status, owner_user, parent_agora_group_id: parent } = extension
    if (parent && parent !== 'null') this.parentGroupId = parent
    if (game_status !== undefined && !this.showStartAnimation)
      this.set({ gameState: gameStateOf(game_status) })
    if (this.gameState === 'finished') this.set({ showHintChips: false })
    if (owner_user?.user_id && owner_user.user_id === this.conversation?.userId)
      this.set({ gameIdentity: 'host' })
    const gameInfo = game_info && GroupExtendGameInfo.read(game_info)
    if (gameInfo) this.set({ gameInfo, title: gameInfo.game_name || this.title })
    void this.showBackground(
      extension.game_background_attachment || this.wantedBackground || gameInfo?.game_background_image,
    )
    gameSound.playMusic(extension.game_bgm_attachment || gameInfo?.game_bgm || '')
    this.isExperienceLocked =
      extension.is_game_exp_group === true && extension.is_game_exp_group_unlocked === false
    if (!this.isExperienceLocked) this.unlock()
    else if (!isNew && !this.showStartAnimation) this.set({ lock: 'experience' })
    if (extension.is_new_version === false) this.set({ lock: 'oldVersion' })
  }

  private follow({ body }: ImMessage): void {
    this.toldAt = performance.now()
    const said = GameMessageModel.read(valueIn(body.params.app_data))
    if (body.event !== 'group_chat' || !said) return
    const event = said.game_event_dict?.event_key
    if (event === 'sound_effect') gameSound.playPlot(said.sound_effect?.audio_preview_url ?? '')
    if (event === 'game_aigc_generated') this.showMade(said.output_params?.uri)
    if (event === 'game_transition') this.turnTo(said.chapter_info)
    if (event === 'game_finished')
      this.set({ gameState: 'finished', showHintChips: false, presetReplies: [] })
    if (event === 'game_unlocked') this.unlock()
    if (['add_members_self', 'quit_group'].includes(said.notification_type ?? ''))
      void this.conversation?.controller.members.getGroupMembers()
  }

  private unlock(): void {
    this.isExperienceLocked = false
    if (this.lock === 'experience') this.set({ lock: undefined })
  }

  private offer({ tabs = [], is_force = false }: Partial<PresetReplies> = {}): void {
    if (tabs.length === 0 || this.gameState === 'finished') return
    // Whoever is writing something of their own goes on with it; a tap beside the field brings the suggestions.
    const showHintChips = is_force || !this.conversation?.composer.hasText
    this.set({ presetReplies: tabs, isPresetForced: is_force, showHintChips, showHelpMeReply: false })
  }

  /** It comes over everything, whatever the user was looking at. */
  private showMade(url = ''): void {
    if (!url) return
    this.conversation?.composer.dismiss()
    eventBus.fire('media_review_page_close')
    this.chapterOf.set(url, this.chapter)
    // Nobody sees it, but everybody would hear it.
    const show = () => this.media.show([url])
    if (gameSound.isCovered) this.endings.push(when(() => !gameSound.isCovered, show))
    else show()
  }

  private turnTo({ bgm = '', background = '' }: ChapterInfo = {}): void {
    this.chapter++
    gameSound.playMusic(bgm)
    void this.showBackground(background)
  }

  /** A picture or a film. It changes when the new one is here, unless another has been wanted meanwhile. */
  private async showBackground(url = ''): Promise<void> {
    if (!url || url === this.wantedBackground) return
    this.wantedBackground = url
    const still = this.gameInfo?.game_background_image ?? this.wish.gameBgIcon ?? ''
    if (isVideo(url) && !DeviceUtil.isLowRamDevice()) {
      // Until the film is there, and where it can't be played.
      this.set({ hasFilm: true, background: this.background || still })
      return gameSound.playFilm(url)
    }
    const picture = isVideo(url) ? still : url
    if (picture) await fileCache.preload(picture)
    if (this.isClosed || url !== this.wantedBackground) return
    this.set({ background: picture, hasFilm: false })
    void gameSound.playFilm('')
  }

  /** To the room of a game that is already there, or of a new one. */
  private moveTo(groupId: ImGroupId, parentGroupId: ImGroupId): void {
    const { gameInfo: game } = this
    if (this.isClosed || !game || navigator.top?.name !== groupChatGamePage.name) return
    this.isReplaced = true
    void groupChatGamePage.openInstead({
      title: game.game_name ?? '',
      groupId,
      parentGroupId,
      gameId: game.game_id ?? '',
      gameIntroduction: game.game_intro ?? '',
      gameBgIcon: game.game_background_image ?? '',
      gameBgMusic: game.game_bgm ?? '',
      gameBgVideo: game.game_opening_animation ?? '',
      gameSettingIcon: game.game_setting_image ?? '',
      gameName: game.game_name ?? '',
      maxMember: game.game_max_member ?? 0,
      pushType: 1,
    })
  }
}

const now = () => Math.trunc(Date.now() / 1000)

/** Another page lies over the game, or a picture or film in full. Sheets leave the stage in sight. */
function isCovered(): boolean {
  const { stack } = navigator
  const place = stack.findLastIndex(({ name }) => name === groupChatGamePage.name)
  return stack.slice(place + 1).some(({ kind, name }) => kind === 'page' || name === '/MediaPreviewDialog')
}
