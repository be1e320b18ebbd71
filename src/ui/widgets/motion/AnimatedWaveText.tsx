import { useEffect, useRef } from 'react'
import styles from './AnimatedWaveText.module.css'

interface Props {
  text: string
  /** At the sides of the band, in it, and at the sides again. */
  colors: readonly [string, string, string]
  className?: string
}

/** A band of another colour passes through the text, again and again with a rest between. */
export function AnimatedWaveText({ text, colors, className = '' }: Props) {
  const view = useRef<HTMLSpanElement>(null)
  const sweep = Math.max(1500, 100 * text.length)

  useEffect(() => {
    const time = sweep + 1000
    const animation = view.current!.animate(
      { backgroundPositionX: ['100%', '0%', '0%'], offset: [0, sweep / time, 1] },
      { duration: time, iterations: Number.POSITIVE_INFINITY },
    )
    return () => animation.cancel()
  }, [sweep])

  // Five times as wide as the text, so that the band rests outside it
  const [side, band, otherSide] = colors
  const backgroundImage = `linear-gradient(105deg, ${side} 47%, ${band} 50%, ${otherSide} 53%)`
  return (
    <span ref={view} className={`${styles.text} ${className}`} style={{ backgroundImage }}>
      {text}
    </span>
  )
}
