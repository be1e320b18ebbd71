import type { NoticeKey } from '../../src/model/message/isKnownMessage'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import { type MessagePayload, MessageType } from '../groups/MessagePayload'
import { accountId } from '../messaging/credentials'
import type { Collection } from '../Store'
import type { Game } from './catalogue'
import { improvise, inOwnWords } from './improvise'
import { inEnglish } from './inEnglish'
import { type Beat, isKnown, openReplies, type Reply, replyMeantBy, type Scene, type Story } from './Story'
import type { Speaker, VoiceName } from './voices/Speaker'

interface Answer {
  userId: string
  name: string
  text: string
  /** Of the player's app. */
  language?: unknown
  /** Said while the story was being told: it is answered, and decides nothing. */
  isRemark?: boolean
}

/** A story where it stands. */
interface Play {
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
  answers: Answer[]
  /** What comes before the rest of the scene: reactions to what the players have said, or a film that is paid. */
  due?: Beat[]
  /** The id of the player whose message is being answered. */
  asker?: string | undefined
  isOver: boolean
}

export interface Stage {
  gameById(id: string): Game | undefined
  /** Writes what a room finds when it is opened later. */
  dress(group: Group, change: Record<string, unknown>): void
  /** The address of a picture, a sound or a film. */
  addressOf(group: Group, file: string): string
  /** False when whoever began the story hasn't the credits for a film, undefined when they have gone. */
  payFilm(group: Group, game: Game): boolean | undefined
  /** The address of a picture of how it ended, with all who were there. */
  makePoster(group: Group, game: Game, ending: string): string
  /** Whoever plays it alone is to be asked for a picture of themselves. */
  asksForPortrait(group: Group): boolean
}

/** In letters: looking through more would keep the other games waiting. */
const longestAnswer = 2000
/** Somebody else may want to answer, too. */
const patience = 5000
/** After so many other things the story goes on by itself. */
const mostAsides = 5
const [quickest, slowest, perLetter] = [1200, 5200, 26]
/** The next text comes when the last one has nearly been read out, but nobody waits longer than this. */
const [lead, longest] = [900, 9000]

/** Tells the stories of all game groups, each at its own pace, and goes on where a restart has interrupted it. */
export class Narrator {
  private readonly plays: Collection<Play>
  private readonly telling = new Set<string>()
  /** When the voices of a group will have said all that was told. */
  private readonly spokenUntil = new Map<string, number>()

  constructor(
    private readonly backend: Backend,
    private readonly stage: Stage,
    private readonly speaker: Speaker,
    private readonly closing: AbortSignal,
  ) {
    this.plays = backend.store.collection('games.plays')
  }

  begin(group: Group, game: Game, player: string): void {
    const [scene] = Object.keys(game.story.scenes)
    const start = { scene: scene!, beat: 0, memory: [], asides: 0, talks: 0, answers: [], settled: [] }
    const play: Play = { gameId: game.id, player, isOver: false, ...start }
    this.backend.store.together(() => {
      this.plays.put(group.id, play)
      this.backend.groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'game_introduction',
        content: game.intro,
        ...this.spoken(group, 'narrator', game.intro, introductionOf(game)),
      })
    })
    this.goOn(group.id)
  }

  /** After a restart. */
  resume(): void {
    for (const [groupId] of this.plays.entries()) this.goOn(groupId)
  }

  /** The last player has left. A story that is being told notices it by itself. */
  forget(groupId: string): void {
    if (this.telling.has(groupId)) return
    this.plays.delete(groupId)
    this.spokenUntil.delete(groupId)
    this.speaker.forget(groupId)
  }

  /** The friend for whom everybody has been waiting is there. */
  unlock(group: Group): void {
    const more = { notification_type: 'game_start', game_event_dict: { event_key: 'game_unlocked' } }
    this.backend.groupMessages.notice(group, 'game_start', {}, more)
    this.goOn(group.id)
  }

  hear(group: Group, message: { from: string }, { content = '', attachments, lang }: MessagePayload): void {
    const play = this.plays.get(group.id)
    if (!play || play.isOver) return
    const userId = accountId(message.from)
    const text = content.trim().slice(0, longestAnswer) || (attachments?.length ? 'shows a picture' : '')
    const isRemark = play.beat < this.beatsOf(play).length
    if (isRemark && play.settled?.includes(text)) return
    const answer = { userId, name: this.nameOf(group, userId), text, language: lang, isRemark }
    this.change(group.id, { answers: [...play.answers, answer] })
    this.goOn(group.id)
  }

  /** What somebody could answer now. */
  suggest(groupId: string): string[] {
    const play = this.plays.get(groupId)
    const scene = play && this.sceneOf(play)
    if (!scene) return []
    const group = this.backend.groups.byId(groupId)!
    const replies = openReplies(scene, this.knowledge(group, play))
    const turn = Object.keys(this.storyOf(play).scenes).indexOf(play.scene) + play.asides
    return inOwnWords(replies, turn)
  }

  private nameOf(group: Group, userId: string): string {
    const { username, usernick } = this.backend.groupMessages.person(group, userId)
    return usernick ?? username
  }

  private isAlone(group: Group): boolean {
    return this.backend.groups.people(group).length < 2
  }

  private knowledge(group: Group, { memory }: Play): string[] {
    return this.isAlone(group) ? memory : [...memory, 'company']
  }

  private storyOf({ gameId }: Play): Story {
    return this.stage.gameById(gameId)!.story
  }

  private sceneOf(play: Play): Scene | undefined {
    return this.stage.gameById(play.gameId)?.story.scenes[play.scene]
  }

  private beatsOf(play: Play): Beat[] {
    return this.sceneOf(play)?.beats.flatMap((beat) => known(beat, play.memory) ?? []) ?? []
  }

  private change(groupId: string, change: Partial<Play>): Play {
    const play = { ...this.plays.get(groupId)!, ...change }
    this.plays.put(groupId, play)
    return play
  }

  private goOn(groupId: string): void {
    if (this.telling.has(groupId)) return
    this.telling.add(groupId)
    this.tell(groupId)
      .catch((error) => {
        if (!this.closing.aborted) console.error('The narrator lost the thread:', error)
      })
      .finally(() => {
        this.telling.delete(groupId)
        if (!this.closing.aborted && !this.backend.groups.byId(groupId)) this.forget(groupId)
      })
  }

  /** Until the players have to answer, or all is told, or nobody is there any more. */
  private async tell(groupId: string): Promise<void> {
    for (;;) {
      const play = this.plays.get(groupId)
      const group = this.backend.groups.byId(groupId)
      const scene = play && this.sceneOf(play)
      if (!group || !scene) return this.plays.delete(groupId)
      if (play.isOver || group.extension.is_game_exp_group_unlocked === false) return
      const beats = this.beatsOf(play)
      const next = beats[play.beat]
      const isLast = play.beat >= beats.length - 1
      const replies = openReplies(scene, this.knowledge(group, play))
      const { due: [reaction, ...due] = [] } = play
      if (reaction !== undefined) {
        const isAsked = due.length === 0 && play.beat === beats.length
        await this.perform(group, play, reaction, isAsked ? replies : [], { due })
      } else if (play.answers.some(({ isRemark }) => isRemark)) this.takeUpRemark(groupId, play)
      else if (typeof next === 'object' && 'film' in next) this.payFilm(group, play, next)
      else if (next !== undefined)
        await this.perform(group, play, next, isLast ? replies : [], { beat: play.beat + 1 })
      else if (!scene.replies) return this.end(group, beats)
      else if (play.answers.length > 0) await this.answer(group, scene)
      else return
    }
  }

  /** `after` is how the play stands when it is done: a restart doesn't tell it again. */
  private async perform(
    group: Group,
    play: Play,
    beat: Beat,
    replies: Reply[],
    after: Partial<Play>,
  ): Promise<void> {
    // A sound belongs to what is being read out.
    if (typeof beat === 'string' || !('sound' in beat || 'invitation' in beat))
      await this.compose(group, this.speakerOf(play, beat), lengthOf(beat), play.asker)
    else await this.pause(quickest)
    if (!this.backend.groups.byId(group.id)) return
    this.backend.store.together(() => {
      this.show(group, play, beat, replies)
      const asker = after.due?.length ? play.asker : undefined
      this.change(group.id, { asker, ...after })
    })
  }

  /** Without the credits for a film, its still picture has to do. */
  private payFilm(group: Group, { gameId, beat }: Play, film: Extract<Beat, { film: string }>): void {
    this.backend.store.together(() => {
      const isPaid = this.stage.payFilm(group, this.stage.gameById(gameId)!)
      if (isPaid !== undefined) {
        const kind = isPaid ? 'game_aigc_generated_start' : 'game_aigc_insufficient_credits'
        this.backend.groupMessages.notice(group, kind, {}, { notification_type: kind })
      }
      this.change(group.id, { beat: beat + 1, due: [isPaid ? film : { picture: film.still }] })
    })
  }

  /** The latest thing that was said while the story was being told. */
  private takeUpRemark(groupId: string, play: Play): void {
    const remark = play.answers.findLast(({ isRemark }) => isRemark)!
    const answers = play.answers.filter(({ isRemark }) => !isRemark)
    this.change(groupId, { answers, ...this.reactionTo(remark, play) })
  }

  /** Those who answer at the same time are all heard; the first one who decides something decides. */
  private async answer(group: Group, scene: Scene): Promise<void> {
    // Whoever answers alone has read what is still being said.
    if (this.isAlone(group)) this.spokenUntil.delete(group.id)
    else await this.hearOthers(group)
    // Nothing comes between from here on: what was said is answered, or still there after a restart.
    const play = this.plays.get(group.id)!
    const replies = openReplies(scene, this.knowledge(group, play))
    const meant = play.answers.map((answer) => ({
      ...answer,
      reply: replyMeantBy(inEnglish(answer.text, answer.language), replies),
    }))
    const decision = meant.find(({ reply }) => reply) ?? meant[0]!
    const others = meant.filter((answer) => answer.name !== decision.name)
    const woven = others.map(
      ({ name, text, reply }) =>
        `${name} ${reply === decision.reply && reply ? 'is right beside you.' : `has another idea: ${quoted(text)}`}`,
    )

    const isLate = !decision.reply && play.asides >= mostAsides
    const next = decision.reply ?? (isLate ? replies[0] : undefined)
    const aside = next ? undefined : scene.asides?.[play.asides]
    const told = [
      aside,
      isLate && next && `And then there is no more time to think. ${asDone(next)}`,
      ...woven,
    ].filter(Boolean)
    const tellings = told.length > 0 ? [told.join(' ')] : []
    if (!next) {
      const { due, ...reaction } = this.reactionTo(decision, play)
      const asides = play.asides + 1
      this.change(group.id, { answers: [], asides, ...reaction, due: [...due, ...tellings] })
      return
    }
    const memory = next.learn ? [...play.memory, next.learn] : play.memory
    const settled = replies.map(({ text }) => text)
    this.change(group.id, {
      ...{ answers: [], player: decision.name, asker: decision.userId, due: tellings },
      ...{ scene: next.to, beat: 0, asides: 0, memory, settled },
    })
  }

  /** Until everybody has said something, or it takes them too long. */
  private async hearOthers(group: Group): Promise<void> {
    this.showComposing(group, narrator, this.plays.get(group.id)!.answers[0]?.userId)
    const step = patience / 10
    for (let waited = 0; waited < patience; waited += step) {
      const { answers } = this.plays.get(group.id)!
      const count = new Set(answers.map(({ name }) => name)).size
      if (count >= this.backend.groups.people(group).length) return
      await this.pause(step)
    }
  }

  /** To what a player has said beside the point. */
  private reactionTo({ name, userId, text, language }: Answer, play: Play) {
    const { talks = 0 } = play
    const beat = improvise(this.storyOf(play), inEnglish(text, language), short(text), talks)
    return { player: name, asker: userId, talks: talks + 1, due: [beat] }
  }

  private speakerOf(play: Play, beat: Beat): string {
    const by = typeof beat === 'object' && 'by' in beat ? this.storyOf(play).cast[beat.by]?.name : undefined
    return by ?? narrator
  }

  private show(group: Group, play: Play, beat: Beat, replies: Reply[]): void {
    const { groupMessages } = this.backend
    if (typeof beat === 'string') {
      this.narrate(group, play, beat, replies)
      return
    }
    const address = (name: string) => this.stage.addressOf(group, name)
    if ('by' in beat) {
      const { name, face, voice } = this.storyOf(play).cast[beat.by]!
      const says = this.fill(beat.says, group, play)
      groupMessages.post(group, {
        content: says,
        sender_npc: { id: beat.by, name, avatar: address(face) },
        payload: { event_key: 'tencent_game_message' },
        ...this.spoken(group, voice, says),
        ...offered(replies),
      })
    } else if ('chapter' in beat) {
      const { name, opening, background, music } = beat.chapter
      const chapter = { name, chapter_code: name, background: address(background), bgm: address(music) }
      this.stage.dress(group, {
        game_background_attachment: chapter.background,
        game_bgm_attachment: chapter.bgm,
      })
      this.notice(group, 'game_transition', { chapter_info: chapter })
      groupMessages.post(group, {
        message_type: MessageType.system,
        notification_type: 'chapter_introduction',
        content: `${name}\n${this.fill(opening, group, play)}`,
        ...this.spoken(group, 'narrator', `${name}. ${this.fill(opening, group, play)}`),
      })
    } else if ('invitation' in beat) {
      const isForPortrait = beat.invitation === 'portrait'
      const kind = isForPortrait ? 'set_profile' : 'invite_message'
      const isWanted = this.isAlone(group) && (!isForPortrait || this.stage.asksForPortrait(group))
      if (isWanted) groupMessages.notice(group, kind, {}, { notification_type: kind })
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
      this.notice(group, 'game_aigc_generated', { output_params: { ...output, ...size, video_status: true } })
      if (type === 'image') this.stage.dress(group, { game_background_attachment: address(file) })
    }
  }

  private narrate(group: Group, play: Play, text: string, replies: Reply[]): void {
    const content = this.fill(text, group, play)
    this.backend.groupMessages.post(group, {
      content,
      notification_type: 'game_narrator',
      payload: { event_key: 'tencent_game_message' },
      ...this.spoken(group, 'narrator', content),
      ...offered(replies),
    })
  }

  private fill(text: string, group: Group, { player }: Play): string {
    const players = () =>
      everybody.format(this.backend.groups.people(group).map(({ userId }) => this.nameOf(group, userId)))
    return text.replaceAll('{players}', players).replaceAll('{player}', () => player)
  }

  /** The voice of a message. */
  private spoken(group: Group, by: VoiceName, text: string, name?: string) {
    const { id, duration } = this.speaker.prepare(by, text, name, name ? undefined : group.id)
    const before = Math.max(Date.now(), this.spokenUntil.get(group.id) ?? 0)
    this.spokenUntil.set(group.id, before + duration * 1000)
    const uri = this.stage.addressOf(group, voiceFile(id))
    return { voice: { uri, duration, format: 'wav', sample_rate: 16_000 } }
  }

  private async end(group: Group, beats: Beat[]): Promise<void> {
    const { gameId } = this.plays.get(group.id)!
    const ending = JSON.stringify(beats).match(/\*\*Ending: ([^*]+?)\.?\*\*/)?.[1]
    if (ending) await this.compose(group, narrator, 0)
    this.backend.store.together(() => {
      if (ending) this.showPoster(group, this.stage.makePoster(group, this.stage.gameById(gameId)!, ending))
      this.change(group.id, { isOver: true })
      this.stage.dress(group, { game_status: 2 })
      this.notice(group, 'game_finished')
    })
  }

  /** A picture to keep. It doesn't stay behind the last words: the scene comes again after it. */
  private showPoster(group: Group, uri: string): void {
    const size = { width: 720, height: 1560 }
    const poster = { type: 'image', uri, thumbnail_uri: uri, first_frame: uri, ...size, video_status: true }
    this.notice(group, 'game_aigc_generated', { output_params: poster })
    const { game_background_attachment: background, game_bgm_attachment: bgm } = this.backend.groups.byId(
      group.id,
    )!.extension
    this.notice(group, 'game_transition', { chapter_info: { background, bgm } })
  }

  /** Something happens in the room, and nothing is said. */
  private notice(group: Group, key: NoticeKey, more: MessagePayload = {}): void {
    const event = { notification_type: key, game_event_dict: { event_key: key }, ...more }
    this.backend.groupMessages.notice(group, key, {}, event)
  }

  /** The players see that more is coming, for as long as a person would need to write it. */
  private async compose(group: Group, name: string, length: number, asker?: string): Promise<void> {
    this.showComposing(group, name, asker)
    const composing = Math.min(slowest, quickest + length * perLetter)
    const speaking = (this.spokenUntil.get(group.id) ?? 0) - Date.now() - lead
    await this.pause(Math.min(longest, Math.max(composing, speaking)))
  }

  private showComposing(group: Group, name: string, askerId?: string): void {
    const { groupMessages } = this.backend
    groupMessages.showComposing(group, name, askerId ? groupMessages.person(group, askerId) : undefined)
  }

  private async pause(time: number): Promise<void> {
    const { isHurried } = this.backend.settings
    await new Promise((resolve) => setTimeout(resolve, isHurried ? 0 : time))
    this.closing.throwIfAborted()
  }
}

/** The introduction of a game is heard before there is a group to play it in. */
export const introductionOf = (game: Game) => `introduction-${game.id}`

export const voiceFile = (id: string) => `voices/${id}.wav`

const narrator = 'The narrator'

const everybody = new Intl.ListFormat('en-GB')

function known(beat: Beat, memory: readonly string[]): Beat | undefined {
  if (typeof beat === 'string' || !('knowing' in beat)) return beat
  return isKnown(memory, beat.knowing) ? known(beat.tell, memory) : undefined
}

const offered = (replies: Reply[]) =>
  replies.length > 0 && { preset_replies: { tabs: replies.map(({ text }) => text), is_force: false } }

const short = (text: string) => (text.length > 90 ? `${text.slice(0, 88).trimEnd()}…` : text)

/** As a sentence in quotation marks, which some replies bring along. */
const quoted = (text: string) => {
  const said = short(text.replace(/^“|”$/g, ''))
  return `“${said}${/\p{P}$/u.test(said) ? '' : '.'}”`
}

const asDone = ({ text }: Reply) => `You hear yourself say: ${quoted(text)}`

const lengthOf = (beat: Beat) => {
  if (typeof beat === 'string') return beat.length
  return 'says' in beat ? beat.says.length : 0
}
