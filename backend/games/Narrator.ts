import type { NoticeKey } from '../../src/model/message/isSupportedMessage'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import { type MessagePayload, MessageType } from '../groups/MessagePayload'
import { accountIdFromIm } from '../messaging/imUserId'
import type { Collection } from '../Store'
import { addEnglishKeywords } from './addEnglishKeywords'
import type { Game } from './catalogue'
import { improvise, phraseSuggestions } from './improvise'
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
  /** Of the player's app. */
  language?: unknown
  /** Said while the story was being told: it is answered, and decides nothing. */
  isRemark?: boolean
}

/** A story where it stands. */
interface StoryProgress {
  gameId: string
  scene: string
  /** How much of the scene has been told. */
  beat: number
  memory: string[]
  /** How often the players have done something else here. */
  asides: number
  /** How often somebody has just talked, in the whole story. */
  talks: number
  /** What could be answered to the last question. Who says it late comes too late. */
  settled: string[]
  player: string
  /** What they have answered meanwhile. */
  answers: PlayerAnswer[]
  /** What comes before the rest of the scene: reactions to what the players have said, or a film that is paid. */
  due?: Beat[]
  /** The id of the player whose message is being answered. */
  asker?: string | undefined
  isOver: boolean
}

export interface StoryRoom {
  gameById(id: string): Game | undefined
  /** Writes what a room finds when it is opened later. */
  updateExtension(group: Group, change: Record<string, unknown>): void
  /** The address of a picture, a sound or a film. */
  mediaUrl(group: Group, file: string): string
  /** False when whoever began the story hasn't the credits for a film, undefined when they have gone. */
  payForVideo(group: Group, game: Game): boolean | undefined
  /** The address of a picture of how it ended, with all who were there. */
  createPoster(group: Group, game: Game, ending: string): string
  /** Whoever plays it alone is to be asked for a picture of themselves. */
  shouldAskForPortrait(group: Group): boolean
}

/** In letters: looking through more would keep the other games waiting. */
const maxAnswerLength = 2000
/** Somebody else may want to answer, too. */
const otherPlayersTimeout = 5000
/** After so many other things the story goes on by itself. */
const maxAsides = 5
const [minTypingDelay, maxTypingDelay, typingDelayPerLetter] = [1200, 5200, 26]
/** The next text comes when the last one has nearly been read out, but nobody waits longer than this. */
const [voiceOverlap, maxVoiceDelay] = [900, 9000]

/** Tells the stories of all game groups, each at its own pace, and goes on where a restart has interrupted it. */
export class Narrator {
  private readonly progressByGroup: Collection<StoryProgress>
  private readonly activeGroups = new Set<string>()
  /** When the voices of a group will have said all that was told. */
  private readonly voiceEndTimes = new Map<string, number>()

  constructor(
    private readonly backend: Backend,
    private readonly room: StoryRoom,
    private readonly textToSpeech: TextToSpeech,
    private readonly closingSignal: AbortSignal,
  ) {
    this.progressByGroup = backend.store.collection('games.plays')
  }

  start(group: Group, game: Game, player: string): void {
    const [scene] = Object.keys(game.story.scenes)
    const start = { scene: scene!, beat: 0, memory: [], asides: 0, talks: 0, answers: [], settled: [] }
    const play: StoryProgress = { gameId: game.id, player, isOver: false, ...start }
    this.backend.store.transaction(() => {
      this.progressByGroup.put(group.id, play)
      this.backend.groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'game_introduction',
        content: game.intro,
        ...this.voicePayload(group, 'narrator', game.intro, introductionVoiceId(game)),
      })
    })
    this.continueStory(group.id)
  }

  /** After a restart. */
  resume(): void {
    for (const [groupId] of this.progressByGroup.entries()) this.continueStory(groupId)
  }

  /** The last player has left. A story that is being told notices it by itself. */
  clear(groupId: string): void {
    if (this.activeGroups.has(groupId)) return
    this.progressByGroup.delete(groupId)
    this.voiceEndTimes.delete(groupId)
    this.textToSpeech.removeGroup(groupId)
  }

  /** The friend for whom everybody has been waiting is there. */
  unlock(group: Group): void {
    const more = { notification_type: 'game_start', game_event_dict: { event_key: 'game_unlocked' } }
    this.backend.groupMessages.postNotice(group, 'game_start', {}, more)
    this.continueStory(group.id)
  }

  handlePlayerMessage(
    group: Group,
    message: { from: string },
    { content = '', attachments, lang }: MessagePayload,
  ): void {
    const play = this.progressByGroup.get(group.id)
    if (!play || play.isOver) return
    const userId = accountIdFromIm(message.from)
    const text = content.trim().slice(0, maxAnswerLength) || (attachments?.length ? 'shows a picture' : '')
    const isRemark = play.beat < this.beatsOf(play).length
    if (isRemark && play.settled?.includes(text)) return
    const answer = { userId, name: this.displayName(group, userId), text, language: lang, isRemark }
    this.updateProgress(group.id, { answers: [...play.answers, answer] })
    this.continueStory(group.id)
  }

  /** What somebody could answer now. */
  suggestReplies(groupId: string): string[] {
    const play = this.progressByGroup.get(groupId)
    const scene = play && this.sceneOf(play)
    if (!scene) return []
    const group = this.backend.groups.byId(groupId)!
    const replies = availableReplies(scene, this.knowledge(group, play))
    const turn = Object.keys(this.storyOf(play).scenes).indexOf(play.scene) + play.asides
    return phraseSuggestions(replies, turn)
  }

  private displayName(group: Group, userId: string): string {
    const { username, usernick } = this.backend.groupMessages.userIn(group, userId)
    return usernick ?? username
  }

  private hasOnePlayer(group: Group): boolean {
    return this.backend.groups.membersWithoutAssistant(group).length < 2
  }

  private knowledge(group: Group, { memory }: StoryProgress): string[] {
    return this.hasOnePlayer(group) ? memory : [...memory, 'company']
  }

  private storyOf({ gameId }: StoryProgress): Story {
    return this.room.gameById(gameId)!.story
  }

  private sceneOf(play: StoryProgress): Scene | undefined {
    return this.room.gameById(play.gameId)?.story.scenes[play.scene]
  }

  private beatsOf(play: StoryProgress): Beat[] {
    return this.sceneOf(play)?.beats.flatMap((beat) => resolveBeat(beat, play.memory) ?? []) ?? []
  }

  private updateProgress(groupId: string, change: Partial<StoryProgress>): StoryProgress {
    const play = { ...this.progressByGroup.get(groupId)!, ...change }
    this.progressByGroup.put(groupId, play)
    return play
  }

  private continueStory(groupId: string): void {
    if (this.activeGroups.has(groupId)) return
    this.activeGroups.add(groupId)
    this.runStory(groupId)
      .catch((error) => {
        if (!this.closingSignal.aborted) console.error('The narrator lost the thread:', error)
      })
      .finally(() => {
        this.activeGroups.delete(groupId)
        if (!this.closingSignal.aborted && !this.backend.groups.byId(groupId)) this.clear(groupId)
      })
  }

  /** Until the players have to answer, or all is told, or nobody is there any more. */
  private async runStory(groupId: string): Promise<void> {
    for (;;) {
      const play = this.progressByGroup.get(groupId)
      const group = this.backend.groups.byId(groupId)
      const scene = play && this.sceneOf(play)
      if (!group || !scene) return this.progressByGroup.delete(groupId)
      if (play.isOver || group.extension.is_game_exp_group_unlocked === false) return
      const beats = this.beatsOf(play)
      const next = beats[play.beat]
      const isLast = play.beat >= beats.length - 1
      const replies = availableReplies(scene, this.knowledge(group, play))
      const { due: [reaction, ...due] = [] } = play
      if (reaction !== undefined) {
        const isAsked = due.length === 0 && play.beat === beats.length
        await this.performBeat(group, play, reaction, isAsked ? replies : [], { due })
      } else if (play.answers.some(({ isRemark }) => isRemark)) this.answerRemark(groupId, play)
      else if (typeof next === 'object' && 'film' in next) this.payForVideo(group, play, next)
      else if (next !== undefined)
        await this.performBeat(group, play, next, isLast ? replies : [], { beat: play.beat + 1 })
      else if (!scene.replies) return this.endStory(group, beats)
      else if (play.answers.length > 0) await this.processAnswers(group, scene)
      else return
    }
  }

  /** `after` is how the play stands when it is done: a restart doesn't tell it again. */
  private async performBeat(
    group: Group,
    play: StoryProgress,
    beat: Beat,
    replies: Reply[],
    after: Partial<StoryProgress>,
  ): Promise<void> {
    // A sound belongs to what is being read out.
    if (typeof beat === 'string' || !('sound' in beat || 'invitation' in beat))
      await this.simulateTyping(group, this.speakerName(play, beat), beatLength(beat), play.asker)
    else await this.delay(minTypingDelay)
    if (!this.backend.groups.byId(group.id)) return
    this.backend.store.transaction(() => {
      this.postBeat(group, play, beat, replies)
      const asker = after.due?.length ? play.asker : undefined
      this.updateProgress(group.id, { asker, ...after })
    })
  }

  /** Without the credits for a film, its still picture has to do. */
  private payForVideo(
    group: Group,
    { gameId, beat }: StoryProgress,
    film: Extract<Beat, { film: string }>,
  ): void {
    this.backend.store.transaction(() => {
      const isPaid = this.room.payForVideo(group, this.room.gameById(gameId)!)
      if (isPaid !== undefined) {
        const kind = isPaid ? 'game_aigc_generated_start' : 'game_aigc_insufficient_credits'
        this.backend.groupMessages.postNotice(group, kind, {}, { notification_type: kind })
      }
      this.updateProgress(group.id, { beat: beat + 1, due: [isPaid ? film : { picture: film.still }] })
    })
  }

  /** The latest thing that was said while the story was being told. */
  private answerRemark(groupId: string, play: StoryProgress): void {
    const remark = play.answers.findLast(({ isRemark }) => isRemark)!
    const answers = play.answers.filter(({ isRemark }) => !isRemark)
    this.updateProgress(groupId, { answers, ...this.reactTo(remark, play) })
  }

  /** Those who answer at the same time are all heard; the first one who decides something decides. */
  private async processAnswers(group: Group, scene: Scene): Promise<void> {
    // Whoever answers alone has read what is still being said.
    if (this.hasOnePlayer(group)) this.voiceEndTimes.delete(group.id)
    else await this.waitForOtherPlayers(group)
    // Nothing comes between from here on: what was said is answered, or still there after a restart.
    const play = this.progressByGroup.get(group.id)!
    const replies = availableReplies(scene, this.knowledge(group, play))
    const meant = play.answers.map((answer) => ({
      ...answer,
      reply: matchReply(addEnglishKeywords(answer.text, answer.language), replies),
    }))
    const decision = meant.find(({ reply }) => reply) ?? meant[0]!
    const others = meant.filter((answer) => answer.name !== decision.name)
    const woven = others.map(
      ({ name, text, reply }) =>
        `${name} ${reply === decision.reply && reply ? 'is right beside you.' : `has another idea: ${quoteSentence(text)}`}`,
    )

    const isLate = !decision.reply && play.asides >= maxAsides
    const next = decision.reply ?? (isLate ? replies[0] : undefined)
    const aside = next ? undefined : scene.offTopicTexts?.[play.asides]
    const told = [
      aside,
      isLate && next && `And then there is no more time to think. ${describeForcedReply(next)}`,
      ...woven,
    ].filter(Boolean)
    const tellings = told.length > 0 ? [told.join(' ')] : []
    if (!next) {
      const { due, ...reaction } = this.reactTo(decision, play)
      const asides = play.asides + 1
      this.updateProgress(group.id, { answers: [], asides, ...reaction, due: [...due, ...tellings] })
      return
    }
    const memory = next.learn ? [...play.memory, next.learn] : play.memory
    const settled = replies.map(({ text }) => text)
    this.updateProgress(group.id, {
      ...{ answers: [], player: decision.name, asker: decision.userId, due: tellings },
      ...{ scene: next.nextScene, beat: 0, asides: 0, memory, settled },
    })
  }

  /** Until everybody has said something, or it takes them too long. */
  private async waitForOtherPlayers(group: Group): Promise<void> {
    this.showTyping(group, narratorName, this.progressByGroup.get(group.id)!.answers[0]?.userId)
    const step = otherPlayersTimeout / 10
    for (let waited = 0; waited < otherPlayersTimeout; waited += step) {
      const { answers } = this.progressByGroup.get(group.id)!
      const count = new Set(answers.map(({ name }) => name)).size
      if (count >= this.backend.groups.membersWithoutAssistant(group).length) return
      await this.delay(step)
    }
  }

  /** To what a player has said beside the point. */
  private reactTo({ name, userId, text, language }: PlayerAnswer, play: StoryProgress) {
    const { talks = 0 } = play
    const beat = improvise(this.storyOf(play), addEnglishKeywords(text, language), truncate(text), talks)
    return { player: name, asker: userId, talks: talks + 1, due: [beat] }
  }

  private speakerName(play: StoryProgress, beat: Beat): string {
    const by = typeof beat === 'object' && 'by' in beat ? this.storyOf(play).cast[beat.by]?.name : undefined
    return by ?? narratorName
  }

  private postBeat(group: Group, play: StoryProgress, beat: Beat, replies: Reply[]): void {
    const { groupMessages } = this.backend
    if (typeof beat === 'string') {
      this.postNarration(group, play, beat, replies)
      return
    }
    const address = (name: string) => this.room.mediaUrl(group, name)
    if ('by' in beat) {
      const { name, face, voice } = this.storyOf(play).cast[beat.by]!
      const says = this.fillPlaceholders(beat.says, group, play)
      groupMessages.post(group, {
        content: says,
        sender_npc: { id: beat.by, name, avatar: address(face) },
        payload: { event_key: 'tencent_game_message' },
        ...this.voicePayload(group, voice, says),
        ...toPresetReplies(replies),
      })
    } else if ('chapter' in beat) {
      const { name, opening, background, music } = beat.chapter
      const chapter = { name, chapter_code: name, background: address(background), bgm: address(music) }
      this.room.updateExtension(group, {
        game_background_attachment: chapter.background,
        game_bgm_attachment: chapter.bgm,
      })
      this.postEvent(group, 'game_transition', { chapter_info: chapter })
      groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'chapter_introduction',
        content: `${name}\n${this.fillPlaceholders(opening, group, play)}`,
        ...this.voicePayload(group, 'narrator', `${name}. ${this.fillPlaceholders(opening, group, play)}`),
      })
    } else if ('invitation' in beat) {
      const isForPortrait = beat.invitation === 'portrait'
      const kind = isForPortrait ? 'set_profile' : 'invite_message'
      const isWanted = this.hasOnePlayer(group) && (!isForPortrait || this.room.shouldAskForPortrait(group))
      if (isWanted) groupMessages.postNotice(group, kind, {}, { notification_type: kind })
    } else if ('sound' in beat) {
      groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'game_transition',
        content: '',
        game_event_dict: { event_key: 'sound_effect' },
        sound_effect: { title: beat.sound, audio_preview_url: address(beat.sound) },
      })
    } else if ('picture' in beat || 'film' in beat) {
      const [type, file, still] =
        'film' in beat ? ['video', beat.film, beat.still] : ['image', beat.picture, beat.picture]
      const size = type === 'video' ? { width: 540, height: 960 } : { width: 720, height: 1560 }
      const output = { type, uri: address(file), thumbnail_uri: address(still), first_frame: address(still) }
      this.postEvent(group, 'game_aigc_generated', {
        output_params: { ...output, ...size, video_status: true },
      })
      if (type === 'image') this.room.updateExtension(group, { game_background_attachment: address(file) })
    }
  }

  private postNarration(group: Group, play: StoryProgress, text: string, replies: Reply[]): void {
    const content = this.fillPlaceholders(text, group, play)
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

  /** The voice of a message. */
  private voicePayload(group: Group, by: VoiceName, text: string, name?: string) {
    const { id, duration } = this.textToSpeech.prepare(by, text, name, name ? undefined : group.id)
    const before = Math.max(Date.now(), this.voiceEndTimes.get(group.id) ?? 0)
    this.voiceEndTimes.set(group.id, before + duration * 1000)
    const uri = this.room.mediaUrl(group, voiceFileName(id))
    return { voice: { uri, duration, format: 'wav', sample_rate: 16_000 } }
  }

  private async endStory(group: Group, beats: Beat[]): Promise<void> {
    const { gameId } = this.progressByGroup.get(group.id)!
    const ending = JSON.stringify(beats).match(/\*\*Ending: ([^*]+?)\.?\*\*/)?.[1]
    if (ending) await this.simulateTyping(group, narratorName, 0)
    this.backend.store.transaction(() => {
      if (ending) this.postPoster(group, this.room.createPoster(group, this.room.gameById(gameId)!, ending))
      this.updateProgress(group.id, { isOver: true })
      this.room.updateExtension(group, { game_status: 2 })
      this.postEvent(group, 'game_finished')
    })
  }

  /** A picture to keep. It doesn't stay behind the last words: the scene comes again after it. */
  private postPoster(group: Group, uri: string): void {
    const size = { width: 720, height: 1560 }
    const poster = { type: 'image', uri, thumbnail_uri: uri, first_frame: uri, ...size, video_status: true }
    this.postEvent(group, 'game_aigc_generated', { output_params: poster })
    const { game_background_attachment: background, game_bgm_attachment: bgm } = this.backend.groups.byId(
      group.id,
    )!.extension
    this.postEvent(group, 'game_transition', { chapter_info: { background, bgm } })
  }

  /** Something happens in the room, and nothing is said. */
  private postEvent(group: Group, key: NoticeKey, more: MessagePayload = {}): void {
    const event = { notification_type: key, game_event_dict: { event_key: key }, ...more }
    this.backend.groupMessages.postNotice(group, key, {}, event)
  }

  /** The players see that more is coming, for as long as a person would need to write it. */
  private async simulateTyping(group: Group, name: string, length: number, asker?: string): Promise<void> {
    this.showTyping(group, name, asker)
    const composing = Math.min(maxTypingDelay, minTypingDelay + length * typingDelayPerLetter)
    const speaking = (this.voiceEndTimes.get(group.id) ?? 0) - Date.now() - voiceOverlap
    await this.delay(Math.min(maxVoiceDelay, Math.max(composing, speaking)))
  }

  private showTyping(group: Group, name: string, askerId?: string): void {
    const { groupMessages } = this.backend
    groupMessages.showTyping(group, name, askerId ? groupMessages.userIn(group, askerId) : undefined)
  }

  private async delay(time: number): Promise<void> {
    const { skipsDelays } = this.backend.settings
    await new Promise((resolve) => setTimeout(resolve, skipsDelays ? 0 : time))
    this.closingSignal.throwIfAborted()
  }
}

/** The introduction of a game is heard before there is a group to play it in. */
export const introductionVoiceId = (game: Game) => `introduction-${game.id}`

export const voiceFileName = (id: string) => `voices/${id}.wav`

const narratorName = 'The narrator'

const nameListFormat = new Intl.ListFormat('en-GB')

function resolveBeat(beat: Beat, memory: readonly string[]): Beat | undefined {
  if (typeof beat === 'string' || !('knowing' in beat)) return beat
  return meetsCondition(memory, beat.knowing) ? resolveBeat(beat.tell, memory) : undefined
}

const toPresetReplies = (replies: Reply[]) =>
  replies.length > 0 && { preset_replies: { tabs: replies.map(({ text }) => text), is_force: false } }

const truncate = (text: string) => (text.length > 90 ? `${text.slice(0, 88).trimEnd()}…` : text)

/** As a sentence in quotation marks, which some replies bring along. */
const quoteSentence = (text: string) => {
  const said = truncate(text.replace(/^“|”$/g, ''))
  return `“${said}${/\p{P}$/u.test(said) ? '' : '.'}”`
}

const describeForcedReply = ({ text }: Reply) => `You hear yourself say: ${quoteSentence(text)}`

const beatLength = (beat: Beat) => {
  if (typeof beat === 'string') return beat.length
  return 'says' in beat ? beat.says.length : 0
}
