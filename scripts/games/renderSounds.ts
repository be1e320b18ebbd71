// Plays the music and the sounds of the stand-in's games anew: npx tsx scripts/games/renderSounds.ts. Like the pictures, they
// are kept in the repository, since only this needs ffmpeg.
import { spawnSync } from 'node:child_process'
import { seededRandom } from '../../backend/assistant/pictures/seededRandom'

const sampleRate = 24_000
const mediaFolder = new URL('../../backend/games/media/', import.meta.url).pathname

/** What reaches beyond its end comes in again at its beginning, so that it can go round without a seam. */
class SoundLoop {
  readonly samples: Float32Array

  constructor(readonly seconds: number) {
    this.samples = new Float32Array(seconds * sampleRate)
  }

  add(start: number, length: number, sound: (time: number) => number): void {
    const first = Math.round(start * sampleRate)
    for (let i = 0; i < length * sampleRate; i++)
      this.samples[(first + i) % this.samples.length]! += sound(i / sampleRate)
  }

  /** A soft tone that swells and fades. */
  pad(start: number, length: number, note: number, loud: number): void {
    const tone = 440 * 2 ** ((note - 69) / 12)
    this.add(start, length, (t) => {
      const swell = Math.sin((Math.PI * t) / length) ** 1.2
      const wave = [1, 1.004, 2.001, 0.5].reduce(
        (sum, part, i) => sum + Math.sin(2 * Math.PI * tone * part * t + i) / (1 + i * 1.4),
        0,
      )
      return wave * swell * loud
    })
  }

  /** A string that is plucked. */
  pluck(start: number, note: number, loud: number): void {
    const tone = 440 * 2 ** ((note - 69) / 12)
    this.add(start, 2.6, (t) => {
      const overtones = [1, 2, 3, 4.02].map(
        (part, i) => (Math.sin(2 * Math.PI * tone * part * t) * Math.exp(-t * (1.8 + i * 2.2))) / (1 + i * i),
      )
      return overtones.reduce((sum, one) => sum + one) * Math.min(1, t * 300) * loud
    })
  }

  /** Wind and waves: the duller the smoother. */
  noise(loud: number, dull: number, wave: (time: number) => number): void {
    const chance = seededRandom(`${loud} ${dull}`)
    let [low, lower] = [0, 0]
    const made = this.samples.map(() => {
      low += (chance() * 2 - 1 - low) / dull
      lower += (low - lower) / dull
      return lower
    })
    // The last second runs into the first.
    for (let i = 0; i < sampleRate; i++) {
      made[i] = made[i]! * (i / sampleRate) + made[made.length - sampleRate + i]! * (1 - i / sampleRate)
    }
    const kept = made.length - sampleRate
    for (let i = 0; i < made.length; i++) {
      this.samples[i]! += made[i % kept]! * loud * Math.sqrt(dull) * wave(i / sampleRate)
    }
  }

  save(name: string): void {
    const peak = this.samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0)
    const input = Buffer.from(this.samples.map((sample) => (sample / peak) * 0.8).buffer)
    const format = ['-f', 'f32le', '-ar', `${sampleRate}`, '-ac', '1', '-i', '-']
    // iPhones play Opus from iOS 18.4 on only. Like that, MP3 goes round without a gap that anybody hears.
    spawnSync(
      'ffmpeg',
      ['-y', '-v', 'error', ...format, '-c:a', 'libmp3lame', '-b:a', '48k', mediaFolder + name],
      {
        input,
        stdio: ['pipe', 'inherit', 'inherit'],
      },
    )
    console.log(name)
  }
}

const createSwell = (tape: SoundLoop, period: number) => (t: number) =>
  0.55 + 0.45 * Math.sin((2 * Math.PI * t * Math.round(tape.seconds / period)) / tape.seconds)

/** Chords, each for the same time. */
function composeMusic(
  name: string,
  seconds: number,
  chords: number[][],
  play: (tape: SoundLoop, chord: number[], at: number, long: number) => void,
) {
  const tape = new SoundLoop(seconds)
  const long = seconds / chords.length
  chords.forEach((chord, i) => {
    for (const note of chord) tape.pad(i * long - 0.4 + (i ? 0 : seconds), long + 1.6, note, 0.09)
    play(tape, chord, i * long, long)
  })
  return { tape, save: () => tape.save(name) }
}

const minorChords = [
  [45, 57, 60, 64],
  [41, 57, 60, 65],
  [48, 55, 60, 64],
  [43, 55, 59, 62],
]

const sea = composeMusic('sea.mp3', 28, minorChords, (tape, chord, at) =>
  tape.pluck(at + 2, chord[3]! + 12, 0.12),
)
sea.tape.noise(1.5, 9, createSwell(sea.tape, 7))
sea.save()

const storm = composeMusic(
  'storm.mp3',
  24,
  [minorChords[0]!, minorChords[1]!, [40, 56, 59, 64], minorChords[0]!],
  (tape, chord, at, long) => {
    for (let i = 0; i < 12; i++) tape.pluck(at + (i * long) / 12, chord[0]! + (i % 3 ? 0 : 12), 0.3)
  },
)
storm.tape.noise(1.9, 5, createSwell(storm.tape, 4))
storm.save()

const deep = composeMusic(
  'deep.mp3',
  28,
  [
    [33, 45, 52],
    [34, 46, 53],
    [33, 45, 50],
    [31, 43, 50],
  ],
  (tape, chord, at) => {
    for (const [when, up] of [
      [1.3, 36],
      [1.62, 43],
      [4.9, 40],
    ] as const)
      tape.pluck(at + when, chord[1]! + up, 0.1)
  },
)
deep.tape.noise(0.5, 22, createSwell(deep.tape, 9))
deep.save()

composeMusic(
  'lamplight.mp3',
  28.8,
  [
    [48, 60, 64, 67],
    [45, 60, 64, 69],
    [41, 60, 65, 69],
    [43, 59, 62, 67],
  ],
  (tape, [bass, ...chord], at, long) => {
    // A slow waltz.
    for (let bar = 0; bar < 4; bar++) {
      const start = at + (bar * long) / 4
      tape.pluck(start, bass!, 0.4)
      for (const i of [1, 2]) for (const note of chord) tape.pluck(start + (i * long) / 12, note, 0.13)
      tape.pluck(start + (bar % 2 ? long / 12 : 0), chord[(bar * 2) % 3]! + 12, 0.26)
    }
  },
).save()

composeMusic(
  'wander.mp3',
  25.6,
  [
    [45, 57, 60, 64],
    [48, 55, 60, 64],
    [41, 53, 57, 60],
    [43, 55, 59, 62],
  ],
  (tape, chord, at, long) => {
    for (let i = 0; i < 16; i++) {
      const note = chord[[0, 2, 3, 1, 2, 3, 2, 1][i % 8]!]!
      tape.pluck(at + (i * long) / 16, note + (i % 8 === 5 ? 24 : 12), i % 4 ? 0.17 : 0.27)
    }
  },
).save()

composeMusic(
  'rails.mp3',
  24,
  [
    [45, 57, 60, 64],
    [43, 55, 59, 62],
    [41, 53, 57, 60],
    [40, 56, 59, 64],
  ],
  (tape, chord, at, long) => {
    for (let i = 0; i < 8; i++) {
      const start = at + (i * long) / 8
      for (const after of [0, 0.13]) {
        tape.add(
          start + after,
          0.1,
          (t) => Math.sin(2 * Math.PI * (90 - t * 300) * t) * Math.exp(-t * 45) * 0.4,
        )
      }
      if (i % 2) tape.pluck(start + 0.375, chord[1 + (i % 3)]! + 12, 0.2)
    }
  },
).save()

const door = new SoundLoop(2)
door.add(0, 1.1, (t) => {
  const creak = Math.sin(2 * Math.PI * (190 + 70 * Math.sin(t * 5)) * t) > 0.86 ? 1 : 0
  return creak * 0.3 * Math.sin((Math.PI * t) / 1.1)
})
const chance = seededRandom('door')
door.add(1.15, 0.5, (t) => (Math.sin(2 * Math.PI * 72 * t) + (chance() - 0.5) * 0.6) * Math.exp(-t * 14))
door.save('door.mp3')
