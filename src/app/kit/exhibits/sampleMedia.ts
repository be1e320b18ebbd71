/** Two seconds of a quiet tone, as an address. */
export function createSampleAudio(): string {
  const [rate, seconds] = [8000, 2]
  const samples = Uint8Array.from(
    { length: rate * seconds },
    (_, at) => 128 + 20 * Math.sin((at / rate) * 2 * Math.PI * 330),
  )
  const header = new DataView(new ArrayBuffer(44))
  const text = (at: number, value: string) => {
    for (let i = 0; i < value.length; i++) header.setUint8(at + i, value.charCodeAt(i))
  }
  text(0, 'RIFF')
  header.setUint32(4, 36 + samples.length, true)
  text(8, 'WAVEfmt ')
  for (const [at, value] of [
    [16, 16],
    [24, rate],
    [28, rate],
    [40, samples.length],
  ] as const)
    header.setUint32(at, value, true)
  for (const [at, value] of [
    [20, 1],
    [22, 1],
    [32, 1],
    [34, 8],
  ] as const)
    header.setUint16(at, value, true)
  text(36, 'data')
  return URL.createObjectURL(new Blob([header, samples], { type: 'audio/wav' }))
}

/** A ball that rolls through the night, filmed here and now. */
export async function createSampleVideo(hue: number): Promise<string> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 })
  const paint = canvas.getContext('2d')!
  const recorder = new MediaRecorder(canvas.captureStream(30), { mimeType: 'video/webm' })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const isOver = new Promise((resolve) => {
    recorder.onstop = resolve
  })
  const draw = (at: number) => {
    paint.fillStyle = `hsl(${hue} 60% 18%)`
    paint.fillRect(0, 0, 320, 180)
    paint.fillStyle = `hsl(${hue} 90% 70%)`
    paint.beginPath()
    paint.arc(40 + at * 240, 90, 30, 0, 7)
    paint.fill()
  }
  draw(0)
  recorder.start()
  const start = performance.now()
  await new Promise<void>((resolve) => {
    const next = () => {
      const at = (performance.now() - start) / 1000
      draw(Math.min(1, at))
      if (at < 1) requestAnimationFrame(next)
      else resolve()
    }
    next()
  })
  recorder.stop()
  await isOver
  return URL.createObjectURL(new Blob(pieces, { type: 'video/webm' }))
}
