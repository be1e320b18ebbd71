import { useEffect, useRef } from 'react'
import styles from './AnimatedWaveText.module.css'

interface Props {
  text: string
  /** Before, in and after the highlight. */
  colors: readonly [string, string, string]
  className?: string
}

/** Text with a highlight that sweeps across it repeatedly, with a pause in between. */
export function AnimatedWaveText({ text, colors, className = '' }: Props) {
  const view = useRef<HTMLSpanElement>(null)
  const sweepMs = Math.max(1500, 100 * text.length)

  useEffect(() => {
    const totalMs = sweepMs + 1000
    const animation = view.current!.animate(
      { backgroundPositionX: ['100%', '0%', '0%'], offset: [0, sweepMs / totalMs, 1] },
      { duration: totalMs, iterations: Number.POSITIVE_INFINITY },
    )
    return () => animation.cancel()
  }, [sweepMs])

  // In CSS, the background is five times as wide as the text, so that the highlight pauses outside of it.
  const [before, highlight, after] = colors
  const backgroundImage = `linear-gradient(105deg, ${before} 47%, ${highlight} 50%, ${after} 53%)`
  return (
    <span ref={view} className={`${styles.text} ${className}`} style={{ backgroundImage }}>
      {text}
    </span>
  )
}
