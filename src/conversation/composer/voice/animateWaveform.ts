/** Time between two bars, in ms. */
const barIntervalMs = 50
const barWidth = 3
const gap = 3

/**
 * Animates bars that enter at the right and move to the left. Each is lower than the one before, unless `pulse` (0 to
 * 1) was raised. Returns a function that stops the animation.
 */
export function animateWaveform(canvas: HTMLCanvasElement, pulse: { current: number }): () => void {
  const context = canvas.getContext('2d')!
  const { clientWidth: width, clientHeight: height } = canvas
  canvas.width = width * devicePixelRatio
  canvas.height = height * devicePixelRatio
  context.scale(devicePixelRatio, devicePixelRatio)
  const gradient = context.createLinearGradient(0, 0, width, 0)
  gradient.addColorStop(0, '#5e57fe00')
  gradient.addColorStop(0.25, '#8682ef')
  gradient.addColorStop(1, '#00d4fd')
  context.fillStyle = gradient

  const levels = Array.from({ length: Math.ceil(width / (barWidth + gap)) + 1 }, () => 0)
  let newestBarTime = performance.now()
  let frame = requestAnimationFrame(function draw(now) {
    // After the page was suspended, continue from now instead of catching up.
    if (now - newestBarTime > 10 * barIntervalMs) newestBarTime = now - barIntervalMs
    for (; now - newestBarTime >= barIntervalMs; newestBarTime += barIntervalMs) {
      levels.shift()
      levels.push(pulse.current)
      pulse.current *= 0.8
    }
    context.clearRect(0, 0, width, height)
    context.beginPath()
    const shift = ((now - newestBarTime) / barIntervalMs) * (barWidth + gap)
    for (const [index, level] of levels.entries()) {
      const left = width - (levels.length - 1 - index) * (barWidth + gap) - shift
      const barHeight = barWidth + level * (height - barWidth)
      context.roundRect(left, (height - barHeight) / 2, barWidth, barHeight, barWidth / 2)
    }
    context.fill()
    frame = requestAnimationFrame(draw)
  })
  return () => cancelAnimationFrame(frame)
}
