import type { Collection, Store } from '../../Store'
import { WorkerThread } from '../../WorkerThread'

/** Voices of the speech synthesizer, with changes to pitch and speed. */
const voices = {
  narrator: { voice: 'rms', settings: { duration_stretch: 1.04 } },
  woman: { voice: 'slt', settings: {} },
  girl: { voice: 'slt', settings: { f0_shift: 1.22, duration_stretch: 0.95 } },
  oldWoman: { voice: 'slt', settings: { f0_shift: 0.84, duration_stretch: 1.12 } },
  man: { voice: 'awb', settings: {} },
  oldMan: { voice: 'awb', settings: { f0_shift: 0.78, duration_stretch: 1.12 } },
} satisfies Record<string, { voice: string; settings: Record<string, number> }>

export type VoiceName = keyof typeof voices

interface SpokenLine {
  by: VoiceName
  text: string
  /** Undefined for introductions, which players can hear before there is a group. */
  groupId?: string | undefined
}

interface SynthesisRequest {
  text: string
  voice: string
  settings: Record<string, number>
}

const maxCached = 60
/** Average speed, for estimating the duration. */
const lettersPerSecond = 16

/** Reads out the texts of games. A text is only synthesized when a player listens to it. */
export class TextToSpeech {
  private readonly lines: Collection<SpokenLine>
  private readonly audioCache = new Map<string, Promise<Uint8Array>>()
  private readonly thread = new WorkerThread<SynthesisRequest, Uint8Array>(
    new URL('./speechThread.mjs', import.meta.url),
  )

  constructor(store: Store) {
    this.lines = store.collection('games.lines')
  }

  /** Saves a text for `synthesize`. Returns its id and the estimated duration in seconds. */
  saveText(
    by: VoiceName,
    formattedText: string,
    id: string = crypto.randomUUID(),
    groupId?: string,
  ): { id: string; duration: number } {
    const text = toSpeakableText(formattedText)
    if (this.lines.get(id)?.text !== text) this.lines.put(id, { by, text, groupId })
    const { duration_stretch: stretch = 1 }: { duration_stretch?: number } = voices[by].settings
    return { id, duration: Math.round((0.4 + (text.length / lettersPerSecond) * stretch) * 10) / 10 }
  }

  /** Returns a WAV file, or undefined if the id is unknown. */
  synthesize(id: string): Promise<Uint8Array> | undefined {
    const line = this.lines.get(id)
    if (!line) return undefined
    const cachedAudio = this.audioCache.get(id)
    if (cachedAudio) return cachedAudio
    const audio = this.thread.run({ text: line.text, ...voices[line.by] })
    this.audioCache.set(id, audio)
    audio.catch(() => this.audioCache.delete(id))
    if (this.audioCache.size > maxCached) this.audioCache.delete(this.audioCache.keys().next().value!)
    return audio
  }

  /** Deletes the texts of a group that no longer exists. */
  removeTextsOfGroup(groupId: string): void {
    for (const [id, line] of this.lines.entries()) if (line.groupId === groupId) this.lines.delete(id)
  }

  close(): void {
    this.thread.close()
  }
}

/** Removes formatting, and characters that the synthesizer doesn't support. */
export const toSpeakableText = (formattedText: string): string =>
  formattedText
    .replace(/[*_#]+/g, '')
    .replace(/[’‘]/g, "'")
    .replace(/[“”]/g, '')
    .replace(/…/g, '...')
    .replace(/\s*[·–—]\s*/g, ', ')
    .replace(/\n+/g, '. ')
    .normalize('NFKD')
    .replace(/[^\x20-\x7e]/g, '')
    .replace(/([.!?])\. /g, '$1 ')
    .trim()
