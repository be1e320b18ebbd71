import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { BrowserType, Page } from '@playwright/test'
import { openPageWithFakeMedia } from './openPageWithFakeMedia'
import { signIn } from './signIn'

/** Lets tests check the audio of a call. */
interface AudioProbe {
  /** Frequency of the loudest sound received from other participants, in Hz. 0 if there is none. */
  loudestFrequency(): number
  /** Number of microphone tracks that are still live. */
  openMicrophoneCount(): number
}

/** Signs in a user in a separate browser with an audio probe. See `openPageWithMicrophoneTone` for `frequency`. */
export async function openCallerPage(
  chromium: BrowserType,
  url: string,
  email: string,
  frequency: number,
): Promise<Page> {
  const page = await openPageWithMicrophoneTone(chromium, url, frequency)
  await page.addInitScript(installAudioProbe)
  await signIn(page, email)
  return page
}

/** Opens a page in a separate browser, whose microphone plays a tone of this frequency in Hz, or silence if 0. */
export async function openPageWithMicrophoneTone(
  chromium: BrowserType,
  url: string,
  frequency: number,
): Promise<Page> {
  const page = await openPageWithFakeMedia(chromium, url, { audioFile: createMicrophoneFile(frequency) })
  // The benchmarks run with tsx, which wraps functions in this helper. The page needs it to run them.
  await page.addInitScript('globalThis.__name = (named) => named')
  return page
}

export const audioProbeOf = (page: Page) => ({
  loudestFrequency: () =>
    page.evaluate(() => (window as unknown as { audioProbe: AudioProbe }).audioProbe.loudestFrequency()),
  openMicrophoneCount: () =>
    page.evaluate(() => (window as unknown as { audioProbe: AudioProbe }).audioProbe.openMicrophoneCount()),
})

/** Writes a sound file like a voice, with syllables and a varying pitch. Browsers filter out steady tones as noise. */
function createMicrophoneFile(frequency: number): string {
  const sampleRate = 48_000
  let phase = 0
  const samples = Int16Array.from({ length: sampleRate * 4 }, (_, index) => {
    const time = index / sampleRate
    phase +=
      (2 * Math.PI * frequency * (1 + 0.02 * Math.sin(31 * time) + 0.01 * Math.sin(7 * time))) / sampleRate
    const syllable = Math.abs(Math.sin(Math.PI * 4 * time))
    return frequency ? 14_000 * syllable * (Math.sin(phase) + 0.4 * Math.sin(2 * phase)) : 0
  })
  const header = Buffer.alloc(44)
  header.write('RIFF')
  header.writeUInt32LE(36 + samples.byteLength, 4)
  header.write('WAVEfmt ', 8)
  for (const [value, offset] of [
    [16, 16],
    [sampleRate, 24],
    [sampleRate * 2, 28],
    [samples.byteLength, 40],
  ] as const) {
    header.writeUInt32LE(value, offset)
  }
  for (const [value, offset] of [
    [1, 20],
    [1, 22],
    [2, 32],
    [16, 34],
  ] as const) {
    header.writeUInt16LE(value, offset)
  }
  header.write('data', 36)
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-sound-')), 'microphone.wav')
  writeFileSync(path, Buffer.concat([header, Buffer.from(samples.buffer)]))
  return path
}

function installAudioProbe(): void {
  const microphones: MediaStreamTrack[] = []
  const getUserMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
  navigator.mediaDevices.getUserMedia = async (constraints) => {
    const stream = await getUserMedia(constraints)
    microphones.push(...stream.getTracks())
    return stream
  }
  let analysers: AnalyserNode[] = []
  const OriginalConnection = RTCPeerConnection
  window.RTCPeerConnection = class extends OriginalConnection {
    constructor(configuration?: RTCConfiguration) {
      super(configuration)
      this.addEventListener('track', ({ track }) => {
        const context = new AudioContext()
        const analyser = new AnalyserNode(context, { fftSize: 4096, smoothingTimeConstant: 0 })
        context.createMediaStreamSource(new MediaStream([track])).connect(analyser)
        analysers = [...analysers, analyser]
      })
    }
  }
  const audioProbe: AudioProbe = {
    loudestFrequency() {
      // Anything below this level, in dB, counts as silence.
      let loudest = { level: -70, frequency: 0 }
      for (const analyser of analysers) {
        const levels = new Float32Array(analyser.frequencyBinCount)
        analyser.getFloatFrequencyData(levels)
        const level = Math.max(...levels)
        const frequency = (levels.indexOf(level) * analyser.context.sampleRate) / analyser.fftSize
        if (level > loudest.level) loudest = { level, frequency }
      }
      return Math.round(loudest.frequency)
    },
    openMicrophoneCount: () => microphones.filter(({ readyState }) => readyState === 'live').length,
  }
  Object.assign(window, { audioProbe })
}
