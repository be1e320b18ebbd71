/** Milliseconds from one bar to the next. */
const barIntervalMs = 50
const barWidth = 3
const gap = 3

/**
 * Bars that come in at the right and wander to the left. Each is lower than the one before, unless `pulse`, from 0 to 1,
 * was raised. Returns the way to end it.
 */
export function drawWave(canvas: HTMLCanvasElement, pulse: { current: number }): () => void {
  const context = canvas.getContext('2d')!
  const { clientWidth: width, clientHeight: height } = canvas
  canvas.width = width * devicePixelRatio
  canvas.height = height * devicePixelRatio
  context.scale(devicePixelRatio, devicePixelRatio)
  const colours = context.createLinearGradient(0, 0, width, 0)
  colours.addColorStop(0, '#5e57fe00')
  colours.addColorStop(0.25, '#8682ef')
  colours.addColorStop(1, '#00d4fd')
  context.fillStyle = colours

  const levels = Array.from({ length: Math.ceil(width / (barWidth + gap)) + 1 }, () => 0)
  let newest = performance.now()
  let frame = requestAnimationFrame(function draw(now) {
    // After a pause of the page, the wave goes on from here.
    if (now - newest > 10 * barIntervalMs) newest = now - barIntervalMs
    for (; now - newest >= barIntervalMs; newest += barIntervalMs) {
      levels.shift()
      levels.push(pulse.current)
      pulse.current *= 0.8
    }
    context.clearRect(0, 0, width, height)
    context.beginPath()
    const shift = ((now - newest) / barIntervalMs) * (barWidth + gap)
    for (const [index, level] of levels.entries()) {
      const left = width - (levels.length - 1 - index) * (barWidth + gap) - shift
      const length = barWidth + level * (height - barWidth)
      context.roundRect(left, (height - length) / 2, barWidth, length, barWidth / 2)
    }
    context.fill()
    frame = requestAnimationFrame(draw)
  })
  return () => cancelAnimationFrame(frame)
}
