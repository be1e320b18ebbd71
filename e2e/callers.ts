import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { BrowserType, Page } from '@playwright/test'
import { openBrowser } from './openBrowser'
import { signIn } from './signIn'

/** What the tests ask a page about its call. */
interface AudioProbe {
  /** The frequency of the loudest sound that has come from the others. */
  loudestFrequency(): number
  /** Of all that were opened. */
  openMicrophoneCount(): number
}

/** Somebody who has signed in on a phone of their own, and whose ears can be asked; see `openPage`. */
export async function openCallerPage(
  chromium: BrowserType,
  address: string,
  email: string,
  frequency: number,
): Promise<Page> {
  const page = await openPageWithMicrophone(chromium, address, frequency)
  await page.addInitScript(installAudioProbe)
  await signIn(page, email)
  return page
}

/** In a browser of its own, whose microphone hums at this frequency, or is silent at 0. */
export async function openPageWithMicrophone(
  chromium: BrowserType,
  address: string,
  frequency: number,
): Promise<Page> {
  const page = await openBrowser(chromium, address, { audioFile: createMicrophoneFile(frequency) })
  // The benchmarks compile functions with this helper around them.
  await page.addInitScript('globalThis.__name = (named) => named')
  return page
}

export const audioProbeOf = (page: Page) => ({
  loudestFrequency: () =>
    page.evaluate(() => (window as unknown as { ears: AudioProbe }).ears.loudestFrequency()),
  openMicrophoneCount: () =>
    page.evaluate(() => (window as unknown as { ears: AudioProbe }).ears.openMicrophoneCount()),
})

/** Humming as a voice does, in syllables that waver: the browser takes a steady tone for noise, and leaves it out. */
function createMicrophoneFile(frequency: number): string {
  const rate = 48_000
  let phase = 0
  const samples = Int16Array.from({ length: rate * 4 }, (_, index) => {
    const time = index / rate
    phase += (2 * Math.PI * frequency * (1 + 0.02 * Math.sin(31 * time) + 0.01 * Math.sin(7 * time))) / rate
    const syllable = Math.abs(Math.sin(Math.PI * 4 * time))
    return frequency ? 14_000 * syllable * (Math.sin(phase) + 0.4 * Math.sin(2 * phase)) : 0
  })
  const header = Buffer.alloc(44)
  header.write('RIFF')
  header.writeUInt32LE(36 + samples.byteLength, 4)
  header.write('WAVEfmt ', 8)
  for (const [value, offset] of [
    [16, 16],
    [rate, 24],
    [rate * 2, 28],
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
  const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
  navigator.mediaDevices.getUserMedia = async (wanted) => {
    const stream = await open(wanted)
    microphones.push(...stream.getTracks())
    return stream
  }
  let analysers: AnalyserNode[] = []
  const Connection = RTCPeerConnection
  window.RTCPeerConnection = class extends Connection {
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
  const ears: AudioProbe = {
    loudestFrequency() {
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
  Object.assign(window, { ears })
}
