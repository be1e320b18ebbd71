export interface AudioLevelMeter {
  /** Current loudness, from 0 to 1. */
  read(): number
  close(): void
}

/** Lowest level that counts as speech. Anything below is background noise. */
export const minSpeechLevel = 0.5

const audioContextOptions = {
  // Enough to measure a voice, which is just as loud below 4 kHz, at a sixth of the CPU load.
  sampleRate: 8000,
  // In seconds. The level is never read more often.
  latencyHint: 0.04,
  // Otherwise the phone would constantly play silence.
  sinkId: { type: 'none' },
}

/** Measures an open microphone. The caller still has to stop the stream itself. */
export function createAudioLevelMeter(stream: MediaStream): AudioLevelMeter {
  const context = new AudioContext(audioContextOptions)
  const analyser = new AnalyserNode(context, { fftSize: 256 })
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Float32Array(analyser.fftSize)
  return {
    read() {
      analyser.getFloatTimeDomainData(samples)
      const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length
      // Hearing is logarithmic: -50 dBFS (a silent room) becomes 0, and -10 dBFS (a loud voice) becomes 1.
      return Math.min(1, Math.max(0, (10 * Math.log10(power) + 50) / 40))
    },
    close() {
      if (context.state !== 'closed') void context.close()
    },
  }
}
