import { useEffect, useRef } from 'react'
import { S } from '../../../l10n/S'
import { Spinner } from '../../../ui/widgets/Spinner'
import styles from './AudioWaveWidget.module.css'
import { drawWave } from './drawWave'

interface Props {
  /** What has been understood so far. */
  transcript: string
  /** The last words are on their way. */
  isFinishing: boolean
  onStop: () => void
  onCancel: () => void
}

/** Shows that the app listens, and what it understands. */
export function AudioWaveWidget({ transcript, isFinishing, onStop, onCancel }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null)
  // It moves with the words: whoever listens to the microphone, too, takes it from the recogniser on some phones.
  const pulse = useRef(0)
  useEffect(() => drawWave(canvas.current!, pulse), [])
  useEffect(() => {
    if (transcript) pulse.current = 0.4 + 0.6 * Math.random()
  }, [transcript])

  return (
    <section className={styles.wave}>
      <p className={styles.words} role="status">
        <span>{transcript || S.current.listening}</span>
      </p>
      <button type="button" className={styles.cancel} aria-label={S.current.cancel} onClick={onCancel}>
        <svg viewBox="0 0 24 24" aria-hidden>
          <path d="M7 7l10 10M17 7L7 17" />
        </svg>
      </button>
      <canvas ref={canvas} />
      <button
        type="button"
        className={styles.stop}
        aria-label={S.current.stopRecording}
        aria-busy={isFinishing}
        onClick={onStop}
      >
        {isFinishing ? (
          <Spinner size={20} />
        ) : (
          <svg viewBox="0 0 24 24" aria-hidden>
            <path d="M6 12.6l4 4 8-8.8" />
          </svg>
        )}
      </button>
    </section>
  )
}
