/** Creates a WAV file with two seconds of a quiet tone, and returns its URL. */
export function createSampleAudio(): string {
  const [rate, seconds] = [8000, 2]
  const samples = Uint8Array.from(
    { length: rate * seconds },
    (_, index) => 128 + 20 * Math.sin((index / rate) * 2 * Math.PI * 330),
  )
  const header = new DataView(new ArrayBuffer(44))
  const writeText = (offset: number, value: string) => {
    for (let i = 0; i < value.length; i++) header.setUint8(offset + i, value.charCodeAt(i))
  }
  writeText(0, 'RIFF')
  header.setUint32(4, 36 + samples.length, true)
  writeText(8, 'WAVEfmt ')
  // Size of the format chunk, samples per second, bytes per second, size of the data.
  for (const [offset, value] of [
    [16, 16],
    [24, rate],
    [28, rate],
    [40, samples.length],
  ] as const)
    header.setUint32(offset, value, true)
  // PCM, one channel, one byte per frame, 8 bits per sample.
  for (const [offset, value] of [
    [20, 1],
    [22, 1],
    [32, 1],
    [34, 8],
  ] as const)
    header.setUint16(offset, value, true)
  writeText(36, 'data')
  return URL.createObjectURL(new Blob([header, samples], { type: 'audio/wav' }))
}

/** Records one second of an animated ball as a video, and returns its URL. */
export async function createSampleVideo(hue: number): Promise<string> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 })
  const context = canvas.getContext('2d')!
  const recorder = new MediaRecorder(canvas.captureStream(30), { mimeType: 'video/webm' })
  const chunks: Blob[] = []
  recorder.ondataavailable = ({ data }) => chunks.push(data)
  const stopped = new Promise((resolve) => {
    recorder.onstop = resolve
  })
  const draw = (progress: number) => {
    context.fillStyle = `hsl(${hue} 60% 18%)`
    context.fillRect(0, 0, 320, 180)
    context.fillStyle = `hsl(${hue} 90% 70%)`
    context.beginPath()
    context.arc(40 + progress * 240, 90, 30, 0, 7)
    context.fill()
  }
  draw(0)
  recorder.start()
  const start = performance.now()
  await new Promise<void>((resolve) => {
    const drawNextFrame = () => {
      const progress = (performance.now() - start) / 1000
      draw(Math.min(1, progress))
      if (progress < 1) requestAnimationFrame(drawNextFrame)
      else resolve()
    }
    drawNextFrame()
  })
  recorder.stop()
  await stopped
  return URL.createObjectURL(new Blob(chunks, { type: 'video/webm' }))
}
