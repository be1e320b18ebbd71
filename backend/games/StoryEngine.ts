import type { NoticeKey } from '../../src/model/message/isSupportedMessage'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import { type MessagePayload, MessageType } from '../groups/MessagePayload'
import { accountIdFromIm } from '../messaging/imUserId'
import type { Collection } from '../Store'
import { addEnglishKeywords } from './addEnglishKeywords'
import type { Game } from './catalog'
import { improviseBeat, suggestPlayerMessages } from './improviseBeat'
import {
  availableReplies,
  type Beat,
  matchReply,
  meetsCondition,
  type Reply,
  type Scene,
  type Story,
} from './Story'
import type { TextToSpeech, VoiceName } from './voices/TextToSpeech'

interface PlayerAnswer {
  userId: string
  name: string
  text: string
  /** Language of the player's app. */
  language?: unknown
  /** Sent while the story was still being told, so it gets a reaction but doesn't decide anything. */
  isRemark?: boolean
}

/** Persisted state of a story. */
interface StoryProgress {
  gameId: string
  scene: string
  /** Index of the next beat in the scene. */
  beat: number
  memory: string[]
  /** Number of times the players did something else in this scene. */
  asides: number
  /** Number of improvised reactions in the whole story. */
  talks: number
  /** Replies to the previous question, which are ignored if they arrive late. */
  settled: string[]
  player: string
  /** Messages that haven't been processed yet. */
  answers: PlayerAnswer[]
  /**
   * Beats that come before the rest of the scene: reactions to players' messages, or a video that has been paid for.
   */
  due?: Beat[]
  /** Id of the player whose message is being answered. */
  asker?: string | undefined
  isOver: boolean
}

export interface StoryEngineCallbacks {
  gameById(id: string): Game | undefined
  /** Updates the state of the game that the app reads when it opens the room. */
  updateExtension(group: Group, change: Record<string, unknown>): void
  /** Returns the URL of an image, sound or video. */
  mediaUrl(group: Group, file: string): string
  /** Returns false if the player who started the game doesn't have enough credits, or undefined if they have left. */
  chargeForVideo(group: Group, game: Game): boolean | undefined
  /** Returns the URL of a poster with the ending and all players. */
  createPoster(group: Group, game: Game, ending: string): string
  /** Whether to ask a player who plays alone for a portrait. */
  consumePortraitSuggestion(group: Group): boolean
}

/** Longer messages are cut off, because searching them for keywords would block other games. */
const maxAnswerLength = 2000
/** The answer of players who only send a picture. Some characters comment on it. */
const pictureAnswer = 'shows a picture'
/** Time for other players to answer as well, in ms. */
const otherPlayersTimeout = 5000
/** The story moves on by itself after the players did something else this many times. */
const maxAsides = 5
const [minTypingDelay, maxTypingDelay, typingDelayPerLetter] = [1200, 5200, 26]
/**
 * In ms. The next text appears shortly before the voice has finished the previous one, at the latest after
 * `maxVoiceDelay`.
 */
const [voiceOverlap, maxVoiceDelay] = [900, 9000]

/** Runs the stories of all game groups: tells them, and interprets the players' answers. */
export class StoryEngine {
  private readonly progressByGroup: Collection<StoryProgress>
  private readonly activeGroups = new Set<string>()
  /** Time at which a group's voices will have finished reading. */
  private readonly voiceEndTimes = new Map<string, number>()

  constructor(
    private readonly backend: Backend,
    private readonly callbacks: StoryEngineCallbacks,
    private readonly textToSpeech: TextToSpeech,
    private readonly closingSignal: AbortSignal,
  ) {
    this.progressByGroup = backend.store.collection('games.plays')
  }

  start(group: Group, game: Game, player: string): void {
    const [scene] = Object.keys(game.story.scenes)
    const initialState = { scene: scene!, beat: 0, memory: [], asides: 0, talks: 0, answers: [], settled: [] }
    const progress: StoryProgress = { gameId: game.id, player, isOver: false, ...initialState }
    this.backend.store.transaction(() => {
      this.progressByGroup.put(group.id, progress)
      this.backend.groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'game_introduction',
        content: game.intro,
        ...this.voicePayload(group, 'narrator', game.intro, introductionSpeechId(game)),
      })
    })
    this.continueStory(group.id)
  }

  /** Continues all stories after a restart. */
  resume(): void {
    for (const [groupId] of this.progressByGroup.entries()) this.continueStory(groupId)
  }

  /**
   * Deletes a story whose last player has left. If it is being told right now, `continueStory` deletes it afterwards.
   */
  removeStory(groupId: string): void {
    if (this.activeGroups.has(groupId)) return
    this.progressByGroup.delete(groupId)
    this.voiceEndTimes.delete(groupId)
    this.textToSpeech.removeTextsOfGroup(groupId)
  }

  /** Starts a game that was waiting for the first friend. */
  unlock(group: Group): void {
    const extraFields = { notification_type: 'game_start', game_event_dict: { event_key: 'game_unlocked' } }
    this.backend.groupMessages.postNotice(group, 'game_start', {}, extraFields)
    this.continueStory(group.id)
  }

  /** Adds a player's message to the answers, and continues the story. */
  handlePlayerMessage(
    group: Group,
    message: { from: string },
    { content = '', attachments, lang }: MessagePayload,
  ): void {
    const progress = this.progressByGroup.get(group.id)
    if (!progress || progress.isOver) return
    const userId = accountIdFromIm(message.from)
    const text = content.trim().slice(0, maxAnswerLength) || (attachments?.length ? pictureAnswer : '')
    const isRemark = progress.beat < this.beatsOf(progress).length
    if (isRemark && progress.settled?.includes(text)) return
    const answer = { userId, name: this.displayName(group, userId), text, language: lang, isRemark }
    this.updateProgress(group.id, { answers: [...progress.answers, answer] })
    this.continueStory(group.id)
  }

  suggestReplies(groupId: string): string[] {
    const progress = this.progressByGroup.get(groupId)
    const scene = progress && this.sceneOf(progress)
    if (!scene) return []
    const group = this.backend.groups.byId(groupId)!
    const replies = availableReplies(scene, this.knowledge(group, progress))
    const turn = Object.keys(this.storyOf(progress).scenes).indexOf(progress.scene) + progress.asides
    return suggestPlayerMessages(replies, turn)
  }

  private displayName(group: Group, userId: string): string {
    const { username, usernick } = this.backend.groupMessages.userIn(group, userId)
    return usernick ?? username
  }

  private hasOnePlayer(group: Group): boolean {
    return this.backend.groups.membersWithoutAssistant(group).length < 2
  }

  /** Returns everything the players have learned, and "company" if there are several. See `Reply.requires`. */
  private knowledge(group: Group, { memory }: StoryProgress): string[] {
    return this.hasOnePlayer(group) ? memory : [...memory, 'company']
  }

  private storyOf({ gameId }: StoryProgress): Story {
    return this.callbacks.gameById(gameId)!.story
  }

  private sceneOf(progress: StoryProgress): Scene | undefined {
    return this.callbacks.gameById(progress.gameId)?.story.scenes[progress.scene]
  }

  /** The beats of the current scene, without those whose `knowing` doesn't match what the players have learned. */
  private beatsOf(progress: StoryProgress): Beat[] {
    return this.sceneOf(progress)?.beats.flatMap((beat) => resolveBeat(beat, progress.memory) ?? []) ?? []
  }

  private updateProgress(groupId: string, change: Partial<StoryProgress>): StoryProgress {
    const progress = { ...this.progressByGroup.get(groupId)!, ...change }
    this.progressByGroup.put(groupId, progress)
    return progress
  }

  private continueStory(groupId: string): void {
    if (this.activeGroups.has(groupId)) return
    this.activeGroups.add(groupId)
    this.runStory(groupId)
      .catch((error) => {
        if (!this.closingSignal.aborted) console.error('A story stopped because of an error:', error)
      })
      .finally(() => {
        this.activeGroups.delete(groupId)
        if (!this.closingSignal.aborted && !this.backend.groups.byId(groupId)) this.removeStory(groupId)
      })
  }

  /** Runs until the players have to answer, the story ends, or its group no longer exists. */
  private async runStory(groupId: string): Promise<void> {
    for (;;) {
      const progress = this.progressByGroup.get(groupId)
      const group = this.backend.groups.byId(groupId)
      const scene = progress && this.sceneOf(progress)
      if (!group || !scene) return this.progressByGroup.delete(groupId)
      const isWaitingForFriends = group.extension.is_game_exp_group_unlocked === false
      if (progress.isOver || isWaitingForFriends) return
      const beats = this.beatsOf(progress)
      const nextBeat = beats[progress.beat]
      const isLast = progress.beat >= beats.length - 1
      // Suggested with the last message before the players have to answer.
      const replies = availableReplies(scene, this.knowledge(group, progress))
      const { due: [dueBeat, ...laterDueBeats] = [] } = progress
      if (dueBeat !== undefined) {
        const isLastMessage = laterDueBeats.length === 0 && progress.beat === beats.length
        await this.performBeat(group, progress, dueBeat, isLastMessage ? replies : [], { due: laterDueBeats })
      } else if (progress.answers.some(({ isRemark }) => isRemark)) this.answerRemark(groupId, progress)
      else if (typeof nextBeat === 'object' && 'film' in nextBeat)
        this.chargeAndShowVideo(group, progress, nextBeat)
      else if (nextBeat !== undefined)
        await this.performBeat(group, progress, nextBeat, isLast ? replies : [], { beat: progress.beat + 1 })
      else if (!scene.replies) return this.endStory(group, beats)
      else if (progress.answers.length > 0) await this.processAnswers(group, scene)
      else return
    }
  }

  /** Saves `nextProgress` together with the message, so that a restart doesn't repeat the beat. */
  private async performBeat(
    group: Group,
    progress: StoryProgress,
    beat: Beat,
    replies: Reply[],
    nextProgress: Partial<StoryProgress>,
  ): Promise<void> {
    // Sounds don't wait for the voice, because they belong to what it is reading.
    const needsTyping = typeof beat === 'string' || !('sound' in beat || 'invitation' in beat)
    if (needsTyping)
      await this.simulateTyping(group, this.speakerName(progress, beat), beatLength(beat), progress.asker)
    else await this.delay(minTypingDelay)
    if (!this.backend.groups.byId(group.id)) return
    this.backend.store.transaction(() => {
      this.postBeat(group, progress, beat, replies)
      // The same player is being answered until all due beats have been told.
      const asker = nextProgress.due?.length ? progress.asker : undefined
      this.updateProgress(group.id, { asker, ...nextProgress })
    })
  }

  /** Charges for a video and shows it next, or a still image if there aren't enough credits. */
  private chargeAndShowVideo(
    group: Group,
    { gameId, beat }: StoryProgress,
    film: Extract<Beat, { film: string }>,
  ): void {
    this.backend.store.transaction(() => {
      const isPaid = this.callbacks.chargeForVideo(group, this.callbacks.gameById(gameId)!)
      if (isPaid !== undefined) {
        const kind = isPaid ? 'game_aigc_generated_start' : 'game_aigc_insufficient_credits'
        this.backend.groupMessages.postNotice(group, kind, {}, { notification_type: kind })
      }
      this.updateProgress(group.id, { beat: beat + 1, due: [isPaid ? film : { picture: film.still }] })
    })
  }

  /** Reacts to the latest remark, and drops all others. */
  private answerRemark(groupId: string, progress: StoryProgress): void {
    const remark = progress.answers.findLast(({ isRemark }) => isRemark)!
    const answers = progress.answers.filter(({ isRemark }) => !isRemark)
    this.updateProgress(groupId, { answers, ...this.reactTo(remark, progress) })
  }

  /**
   * Mentions the answers of all players. The first one that matches a reply decides how the story continues. If none
   * does, the narrator or a character reacts, and the question stays open.
   */
  private async processAnswers(group: Group, scene: Scene): Promise<void> {
    // A player who answers alone has already read the text, so don't wait until the voice has finished.
    if (this.hasOnePlayer(group)) this.voiceEndTimes.delete(group.id)
    else await this.waitForOtherPlayers(group)
    // Don't use `await` from here on, so that a restart can't lose answers before the reaction is saved.
    const progress = this.progressByGroup.get(group.id)!
    const replies = availableReplies(scene, this.knowledge(group, progress))
    const matchedAnswers = progress.answers.map((answer) => ({
      ...answer,
      reply: matchReply(addEnglishKeywords(answer.text, answer.language), replies),
    }))
    const decision = matchedAnswers.find(({ reply }) => reply) ?? matchedAnswers[0]!
    const otherAnswers = matchedAnswers.filter((answer) => answer.name !== decision.name)
    const otherPlayersTexts = otherAnswers.map(({ name, text, reply }) => {
      if (reply && reply === decision.reply) return `${name} is right beside you.`
      if (text === pictureAnswer) return `${name} ${pictureAnswer}.`
      return `${name} has another idea: ${quoteSentence(text)}`
    })

    const isForced = !decision.reply && progress.asides >= maxAsides
    const nextReply = decision.reply ?? (isForced ? replies[0] : undefined)
    const offTopicText = nextReply ? undefined : scene.offTopicTexts?.[progress.asides]
    const texts = [
      offTopicText,
      isForced && nextReply && `And then there is no more time to think. ${describeForcedReply(nextReply)}`,
      ...otherPlayersTexts,
    ].filter(Boolean)
    const narration = texts.length > 0 ? [texts.join(' ')] : []
    if (!nextReply) {
      const { due, ...reaction } = this.reactTo(decision, progress)
      const asides = progress.asides + 1
      this.updateProgress(group.id, { answers: [], asides, ...reaction, due: [...due, ...narration] })
      return
    }
    const memory = nextReply.learn ? [...progress.memory, nextReply.learn] : progress.memory
    const settled = replies.map(({ text }) => text)
    this.updateProgress(group.id, {
      ...{ answers: [], player: decision.name, asker: decision.userId, due: narration },
      ...{ scene: nextReply.nextScene, beat: 0, asides: 0, memory, settled },
    })
  }

  /** Resolves when all players have answered, or after `otherPlayersTimeout`. */
  private async waitForOtherPlayers(group: Group): Promise<void> {
    this.showTyping(group, narratorName, this.progressByGroup.get(group.id)!.answers[0]?.userId)
    const step = otherPlayersTimeout / 10
    for (let elapsed = 0; elapsed < otherPlayersTimeout; elapsed += step) {
      const { answers } = this.progressByGroup.get(group.id)!
      const count = new Set(answers.map(({ name }) => name)).size
      if (count >= this.backend.groups.membersWithoutAssistant(group).length) return
      await this.delay(step)
    }
  }

  /** Improvises a reaction to a message that matches no reply, and returns the progress to save for it. */
  private reactTo({ name, userId, text, language }: PlayerAnswer, progress: StoryProgress) {
    const { talks = 0 } = progress
    const beat = improviseBeat(
      this.storyOf(progress),
      addEnglishKeywords(text, language),
      truncate(text),
      talks,
    )
    return { player: name, asker: userId, talks: talks + 1, due: [beat] }
  }

  private speakerName(progress: StoryProgress, beat: Beat): string {
    const by =
      typeof beat === 'object' && 'by' in beat ? this.storyOf(progress).cast[beat.by]?.name : undefined
    return by ?? narratorName
  }

  private postBeat(group: Group, progress: StoryProgress, beat: Beat, replies: Reply[]): void {
    const { groupMessages } = this.backend
    if (typeof beat === 'string') {
      this.postNarration(group, progress, beat, replies)
      return
    }
    const urlOf = (name: string) => this.callbacks.mediaUrl(group, name)
    if ('by' in beat) {
      const { name, face, voice } = this.storyOf(progress).cast[beat.by]!
      const text = this.fillPlaceholders(beat.says, group, progress)
      groupMessages.post(group, {
        content: text,
        sender_npc: { id: beat.by, name, avatar: urlOf(face) },
        payload: { event_key: 'tencent_game_message' },
        ...this.voicePayload(group, voice, text),
        ...toPresetReplies(replies),
      })
    } else if ('chapter' in beat) {
      const { name, opening, background, music } = beat.chapter
      const chapter = { name, chapter_code: name, background: urlOf(background), bgm: urlOf(music) }
      this.callbacks.updateExtension(group, {
        game_background_attachment: chapter.background,
        game_bgm_attachment: chapter.bgm,
      })
      this.postEvent(group, 'game_transition', { chapter_info: chapter })
      groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'chapter_introduction',
        content: `${name}\n${this.fillPlaceholders(opening, group, progress)}`,
        ...this.voicePayload(
          group,
          'narrator',
          `${name}. ${this.fillPlaceholders(opening, group, progress)}`,
        ),
      })
    } else if ('invitation' in beat) {
      const isForPortrait = beat.invitation === 'portrait'
      const kind = isForPortrait ? 'set_profile' : 'invite_message'
      const isSuggested =
        this.hasOnePlayer(group) && (!isForPortrait || this.callbacks.consumePortraitSuggestion(group))
      if (isSuggested) groupMessages.postNotice(group, kind, {}, { notification_type: kind })
    } else if ('sound' in beat) {
      groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'game_transition',
        content: '',
        game_event_dict: { event_key: 'sound_effect' },
        sound_effect: { title: beat.sound, audio_preview_url: urlOf(beat.sound) },
      })
    } else if ('picture' in beat || 'film' in beat) {
      const [type, file, still] =
        'film' in beat ? ['video', beat.film, beat.still] : ['image', beat.picture, beat.picture]
      const size = type === 'video' ? { width: 540, height: 960 } : { width: 720, height: 1560 }
      const output = { type, uri: urlOf(file), thumbnail_uri: urlOf(still), first_frame: urlOf(still) }
      this.postEvent(group, 'game_aigc_generated', {
        output_params: { ...output, ...size, video_status: true },
      })
      if (type === 'image') this.callbacks.updateExtension(group, { game_background_attachment: urlOf(file) })
    }
  }

  private postNarration(group: Group, progress: StoryProgress, text: string, replies: Reply[]): void {
    const content = this.fillPlaceholders(text, group, progress)
    this.backend.groupMessages.post(group, {
      content,
      notification_type: 'game_narrator',
      payload: { event_key: 'tencent_game_message' },
      ...this.voicePayload(group, 'narrator', content),
      ...toPresetReplies(replies),
    })
  }

  private fillPlaceholders(text: string, group: Group, { player }: StoryProgress): string {
    const players = () =>
      nameListFormat.format(
        this.backend.groups
          .membersWithoutAssistant(group)
          .map(({ userId }) => this.displayName(group, userId)),
      )
    return text.replaceAll('{players}', players).replaceAll('{player}', () => player)
  }

  /** Returns the fields for the voice recording of a message, and adds its duration to `voiceEndTimes`. */
  private voicePayload(group: Group, by: VoiceName, text: string, fixedId?: string) {
    const { id, duration } = this.textToSpeech.saveText(by, text, fixedId, fixedId ? undefined : group.id)
    const startTime = Math.max(Date.now(), this.voiceEndTimes.get(group.id) ?? 0)
    this.voiceEndTimes.set(group.id, startTime + duration * 1000)
    const uri = this.callbacks.mediaUrl(group, speechPath(id))
    return { voice: { uri, duration, format: 'wav', sample_rate: 16_000 } }
  }

  private async endStory(group: Group, beats: Beat[]): Promise<void> {
    const { gameId } = this.progressByGroup.get(group.id)!
    // The last text of a story contains the ending's name, for example "**Ending: Two keepers.**".
    const ending = JSON.stringify(beats).match(/\*\*Ending: ([^*]+?)\.?\*\*/)?.[1]
    if (ending) await this.simulateTyping(group, narratorName, 0)
    this.backend.store.transaction(() => {
      if (ending)
        this.postPoster(group, this.callbacks.createPoster(group, this.callbacks.gameById(gameId)!, ending))
      this.updateProgress(group.id, { isOver: true })
      this.callbacks.updateExtension(group, { game_status: 2 })
      this.postEvent(group, 'game_finished')
    })
  }

  /** Shows the poster, then restores the scene's background and music. */
  private postPoster(group: Group, uri: string): void {
    const size = { width: 720, height: 1560 }
    const poster = { type: 'image', uri, thumbnail_uri: uri, first_frame: uri, ...size, video_status: true }
    this.postEvent(group, 'game_aigc_generated', { output_params: poster })
    const { game_background_attachment: background, game_bgm_attachment: bgm } = this.backend.groups.byId(
      group.id,
    )!.extension
    this.postEvent(group, 'game_transition', { chapter_info: { background, bgm } })
  }

  /** Sends an event to the room that isn't shown as a message. */
  private postEvent(group: Group, key: NoticeKey, extraFields: MessagePayload = {}): void {
    const event = { notification_type: key, game_event_dict: { event_key: key }, ...extraFields }
    this.backend.groupMessages.postNotice(group, key, {}, event)
  }

  /**
   * Shows a typing indicator for as long as a person would need to write the text, and until the voice has almost
   * finished the previous one.
   */
  private async simulateTyping(group: Group, name: string, length: number, asker?: string): Promise<void> {
    this.showTyping(group, name, asker)
    const typingDelay = Math.min(maxTypingDelay, minTypingDelay + length * typingDelayPerLetter)
    const voiceDelay = (this.voiceEndTimes.get(group.id) ?? 0) - Date.now() - voiceOverlap
    await this.delay(Math.min(maxVoiceDelay, Math.max(typingDelay, voiceDelay)))
  }

  private showTyping(group: Group, name: string, recipientId?: string): void {
    const { groupMessages } = this.backend
    groupMessages.showTyping(group, name, recipientId ? groupMessages.userIn(group, recipientId) : undefined)
  }

  private async delay(time: number): Promise<void> {
    const { skipsDelays } = this.backend.settings
    await new Promise((resolve) => setTimeout(resolve, skipsDelays ? 0 : time))
    this.closingSignal.throwIfAborted()
  }
}

/** Fixed id, because players can listen to the introduction before there is a group. */
export const introductionSpeechId = (game: Game) => `introduction-${game.id}`

export const speechPath = (id: string) => `voices/${id}.wav`

const narratorName = 'The narrator'

const nameListFormat = new Intl.ListFormat('en-GB')

function resolveBeat(beat: Beat, memory: readonly string[]): Beat | undefined {
  if (typeof beat === 'string' || !('knowing' in beat)) return beat
  return meetsCondition(memory, beat.knowing) ? resolveBeat(beat.tell, memory) : undefined
}

const toPresetReplies = (replies: Reply[]) =>
  replies.length > 0 && { preset_replies: { tabs: replies.map(({ text }) => text), is_force: false } }

const truncate = (text: string) => (text.length > 90 ? `${text.slice(0, 88).trimEnd()}…` : text)

/** Turns the text into a sentence in quotation marks. Some replies already have them. */
const quoteSentence = (text: string) => {
  const shortened = truncate(text.replace(/^“|”$/g, ''))
  return `“${shortened}${/\p{P}$/u.test(shortened) ? '' : '.'}”`
}

const describeForcedReply = ({ text }: Reply) => `You hear yourself say: ${quoteSentence(text)}`

const beatLength = (beat: Beat) => {
  if (typeof beat === 'string') return beat.length
  return 'says' in beat ? beat.says.length : 0
}
