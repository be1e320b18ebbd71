import { useState } from 'react'
import { scaledLength } from '../../look/scaledLength'
import styles from './AudioWaveVisualizerRealtime.module.css'

interface Props {
  isPlaying: boolean
  color?: string
  barCount?: number
  barWidth?: number
  gap?: number
  minHeight?: number
  maxHeight?: number
}

/** Bars that move while audio is playing. The movement is random, not based on the sound. */
export function AudioWaveVisualizerRealtime({
  isPlaying,
  color = '#fff',
  barCount = 5,
  barWidth = 1,
  gap = 2,
  minHeight = 3,
  maxHeight = 12,
}: Props) {
  const [weights] = useState(() => Array.from({ length: barCount }, () => 0.7 + 0.3 * Math.random()))
  return (
    <span className={styles.row} style={{ gap: scaledLength(gap), height: scaledLength(maxHeight) }}>
      {weights.map((weight, index) => (
        <i
          key={weight}
          className={isPlaying ? styles.bobbing : undefined}
          style={
            {
              width: scaledLength(barWidth),
              height: scaledLength(maxHeight),
              background: color,
              // Animates the scale instead of the height, which runs on the compositor.
              '--low': minHeight / maxHeight,
              '--high': (minHeight + (maxHeight - minHeight) * weight * 0.65) / maxHeight,
              animationDelay: `${(-400 * index) / barCount}ms`,
            } as React.CSSProperties
          }
        />
      ))}
    </span>
  )
}
