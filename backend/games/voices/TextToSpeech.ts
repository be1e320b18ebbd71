import type { Collection, Store } from '../../Store'
import { WorkerThread } from '../../WorkerThread'

/** Who speaks: a voice of the speech maker, and how it is changed. */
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
  /** Where it was told; introductions are heard before there is a group. */
  groupId?: string | undefined
}

interface SynthesisRequest {
  text: string
  voice: string
  settings: Record<string, number>
}

const maxCached = 60
/** It says so many letters a second. */
const lettersPerSecond = 16

/** Reads out what is told in the games. A line is spoken when somebody first wants to hear it. */
export class TextToSpeech {
  private readonly lines: Collection<SpokenLine>
  private readonly audioCache = new Map<string, Promise<Uint8Array>>()
  private readonly thread = new WorkerThread<SynthesisRequest, Uint8Array>(
    new URL('./speechThread.mjs', import.meta.url),
  )

  constructor(store: Store) {
    this.lines = store.collection('games.lines')
  }

  /** The id under which the line can be heard from now on, and about how long it takes, in seconds. */
  prepare(
    by: VoiceName,
    written: string,
    id: string = crypto.randomUUID(),
    groupId?: string,
  ): { id: string; duration: number } {
    const text = toSpeakableText(written)
    if (this.lines.get(id)?.text !== text) this.lines.put(id, { by, text, groupId })
    const { duration_stretch: stretch = 1 }: { duration_stretch?: number } = voices[by].settings
    return { id, duration: Math.round((0.4 + (text.length / lettersPerSecond) * stretch) * 10) / 10 }
  }

  /** A WAV file; undefined when there is no such line. */
  synthesize(id: string): Promise<Uint8Array> | undefined {
    const line = this.lines.get(id)
    if (!line) return undefined
    const known = this.audioCache.get(id)
    if (known) return known
    const sound = this.thread.run({ text: line.text, ...voices[line.by] })
    this.audioCache.set(id, sound)
    sound.catch(() => this.audioCache.delete(id))
    if (this.audioCache.size > maxCached) this.audioCache.delete(this.audioCache.keys().next().value!)
    return sound
  }

  /** Nobody is left who could hear it. */
  removeGroup(groupId: string): void {
    for (const [id, line] of this.lines.entries()) if (line.groupId === groupId) this.lines.delete(id)
  }

  close(): void {
    this.thread.close()
  }
}

/** As one reads it out: without marks, and in letters that the speech maker knows. */
export const toSpeakableText = (written: string): string =>
  written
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
