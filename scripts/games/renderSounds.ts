// Renders the music and sound effects of the demo games: npx tsx scripts/games/renderSounds.ts
// Needs ffmpeg, so the results are kept in the repository.
import { spawnSync } from 'node:child_process'
import { seededRandom } from '../../backend/assistant/pictures/seededRandom'

const sampleRate = 24_000
const mediaFolder = new URL('../../backend/games/media/', import.meta.url).pathname

/** A seamless loop: sounds that reach beyond its end continue at its start. */
class SoundLoop {
  readonly samples: Float32Array

  constructor(readonly seconds: number) {
    this.samples = new Float32Array(seconds * sampleRate)
  }

  add(start: number, duration: number, sampleAt: (time: number) => number): void {
    const firstIndex = Math.round(start * sampleRate)
    for (let i = 0; i < duration * sampleRate; i++)
      this.samples[(firstIndex + i) % this.samples.length]! += sampleAt(i / sampleRate)
  }

  /** A soft tone that swells and fades. `note` is a MIDI note number. */
  pad(start: number, duration: number, note: number, volume: number): void {
    const frequency = 440 * 2 ** ((note - 69) / 12)
    this.add(start, duration, (t) => {
      const swell = Math.sin((Math.PI * t) / duration) ** 1.2
      const wave = [1, 1.004, 2.001, 0.5].reduce(
        (sum, ratio, i) => sum + Math.sin(2 * Math.PI * frequency * ratio * t + i) / (1 + i * 1.4),
        0,
      )
      return wave * swell * volume
    })
  }

  /** A plucked string. */
  pluck(start: number, note: number, volume: number): void {
    const frequency = 440 * 2 ** ((note - 69) / 12)
    this.add(start, 2.6, (t) => {
      const overtones = [1, 2, 3, 4.02].map(
        (ratio, i) =>
          (Math.sin(2 * Math.PI * frequency * ratio * t) * Math.exp(-t * (1.8 + i * 2.2))) / (1 + i * i),
      )
      return overtones.reduce((sum, overtone) => sum + overtone) * Math.min(1, t * 300) * volume
    })
  }

  /** Low-pass filtered noise that sounds like wind or waves. */
  noise(volume: number, smoothing: number, swellAt: (time: number) => number): void {
    const random = seededRandom(`${volume} ${smoothing}`)
    let [low, lower] = [0, 0]
    const filtered = this.samples.map(() => {
      low += (random() * 2 - 1 - low) / smoothing
      lower += (low - lower) / smoothing
      return lower
    })
    // Crossfade the last second into the first, so that the noise can repeat.
    for (let i = 0; i < sampleRate; i++) {
      filtered[i] =
        filtered[i]! * (i / sampleRate) + filtered[filtered.length - sampleRate + i]! * (1 - i / sampleRate)
    }
    const loopLength = filtered.length - sampleRate
    for (let i = 0; i < filtered.length; i++) {
      this.samples[i]! += filtered[i % loopLength]! * volume * Math.sqrt(smoothing) * swellAt(i / sampleRate)
    }
  }

  save(name: string): void {
    const peak = this.samples.reduce((max, sample) => Math.max(max, Math.abs(sample)), 0)
    const input = Buffer.from(this.samples.map((sample) => (sample / peak) * 0.8).buffer)
    const format = ['-f', 'f32le', '-ar', `${sampleRate}`, '-ac', '1', '-i', '-']
    // MP3, because iPhones can't play Opus before iOS 18.4. The gap at the end of the loop isn't audible.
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

const createSwell = (loop: SoundLoop, period: number) => (t: number) =>
  0.55 + 0.45 * Math.sin((2 * Math.PI * t * Math.round(loop.seconds / period)) / loop.seconds)

/** Plays each chord for an equal part of the loop. `addNotes` adds the melody and the rhythm. */
function composeMusic(
  name: string,
  seconds: number,
  chords: number[][],
  addNotes: (loop: SoundLoop, chord: number[], start: number, duration: number) => void,
) {
  const loop = new SoundLoop(seconds)
  const duration = seconds / chords.length
  chords.forEach((chord, i) => {
    // Chords overlap, so each starts a little early. For the first one, that is at the end of the loop.
    for (const note of chord) loop.pad(i * duration - 0.4 + (i ? 0 : seconds), duration + 1.6, note, 0.09)
    addNotes(loop, chord, i * duration, duration)
  })
  return { loop, save: () => loop.save(name) }
}

const minorChords = [
  [45, 57, 60, 64],
  [41, 57, 60, 65],
  [48, 55, 60, 64],
  [43, 55, 59, 62],
]

const sea = composeMusic('sea.mp3', 28, minorChords, (loop, chord, chordStart) =>
  loop.pluck(chordStart + 2, chord[3]! + 12, 0.12),
)
sea.loop.noise(1.5, 9, createSwell(sea.loop, 7))
sea.save()

const storm = composeMusic(
  'storm.mp3',
  24,
  [minorChords[0]!, minorChords[1]!, [40, 56, 59, 64], minorChords[0]!],
  (loop, chord, chordStart, duration) => {
    for (let i = 0; i < 12; i++)
      loop.pluck(chordStart + (i * duration) / 12, chord[0]! + (i % 3 ? 0 : 12), 0.3)
  },
)
storm.loop.noise(1.9, 5, createSwell(storm.loop, 4))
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
  (loop, chord, chordStart) => {
    for (const [delay, interval] of [
      [1.3, 36],
      [1.62, 43],
      [4.9, 40],
    ] as const)
      loop.pluck(chordStart + delay, chord[1]! + interval, 0.1)
  },
)
deep.loop.noise(0.5, 22, createSwell(deep.loop, 9))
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
  (loop, [bass, ...chord], chordStart, duration) => {
    // A slow waltz.
    for (let bar = 0; bar < 4; bar++) {
      const start = chordStart + (bar * duration) / 4
      loop.pluck(start, bass!, 0.4)
      for (const i of [1, 2]) for (const note of chord) loop.pluck(start + (i * duration) / 12, note, 0.13)
      loop.pluck(start + (bar % 2 ? duration / 12 : 0), chord[(bar * 2) % 3]! + 12, 0.26)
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
  (loop, chord, chordStart, duration) => {
    for (let i = 0; i < 16; i++) {
      const note = chord[[0, 2, 3, 1, 2, 3, 2, 1][i % 8]!]!
      loop.pluck(chordStart + (i * duration) / 16, note + (i % 8 === 5 ? 24 : 12), i % 4 ? 0.17 : 0.27)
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
  (loop, chord, chordStart, duration) => {
    for (let i = 0; i < 8; i++) {
      const start = chordStart + (i * duration) / 8
      for (const delay of [0, 0.13]) {
        loop.add(
          start + delay,
          0.1,
          (t) => Math.sin(2 * Math.PI * (90 - t * 300) * t) * Math.exp(-t * 45) * 0.4,
        )
      }
      if (i % 2) loop.pluck(start + 0.375, chord[1 + (i % 3)]! + 12, 0.2)
    }
  },
).save()

const door = new SoundLoop(2)
door.add(0, 1.1, (t) => {
  const creak = Math.sin(2 * Math.PI * (190 + 70 * Math.sin(t * 5)) * t) > 0.86 ? 1 : 0
  return creak * 0.3 * Math.sin((Math.PI * t) / 1.1)
})
const random = seededRandom('door')
door.add(1.15, 0.5, (t) => (Math.sin(2 * Math.PI * 72 * t) + (random() - 0.5) * 0.6) * Math.exp(-t * 14))
door.save('door.mp3')
