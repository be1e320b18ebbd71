export interface MicrophoneLevel {
  /** How loud it is right now, from 0 to 1. */
  read(): number
  close(): void
}

const audioContextOptions = {
  // A voice is as loud below 4 kHz, and costs the phone a sixth to listen to.
  sampleRate: 8000,
  // In seconds; nobody asks more often.
  latencyHint: 0.04,
  // Else the phone plays silence all the while.
  sinkId: { type: 'none' },
}

/** Of a microphone that somebody else has opened, and will close. */
export function measureMicrophoneLevel(stream: MediaStream): MicrophoneLevel {
  const context = new AudioContext(audioContextOptions)
  const analyser = new AnalyserNode(context, { fftSize: 256 })
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Float32Array(analyser.fftSize)
  return {
    read() {
      analyser.getFloatTimeDomainData(samples)
      const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length
      // Ears hear ratios: 50 dB below full scale is silence in a room, 10 dB below it a loud voice.
      return Math.min(1, Math.max(0, (10 * Math.log10(power) + 50) / 40))
    },
    close() {
      if (context.state !== 'closed') void context.close()
    },
  }
}
