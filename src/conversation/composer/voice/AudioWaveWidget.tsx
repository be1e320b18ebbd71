import { useEffect, useRef } from 'react'
import { S } from '../../../l10n/S'
import { Spinner } from '../../../ui/widgets/Spinner'
import styles from './AudioWaveWidget.module.css'
import { animateWaveform } from './animateWaveform'

interface Props {
  /** The text recognized so far. */
  transcript: string
  /** True while the final result is pending. */
  isFinishing: boolean
  onStop: () => void
  onCancel: () => void
}

/** Shows a waveform and the recognized text during dictation. */
export function AudioWaveWidget({ transcript, isFinishing, onStop, onCancel }: Props) {
  const canvas = useRef<HTMLCanvasElement>(null)
  // The waveform follows the recognized text instead of the volume. On some phones, speech recognition stops when
  // something else uses the microphone.
  const pulse = useRef(0)
  useEffect(() => animateWaveform(canvas.current!, pulse), [])
  useEffect(() => {
    if (transcript) pulse.current = 0.4 + 0.6 * Math.random()
  }, [transcript])

  return (
    <section className={styles.wave}>
      <p className={styles.transcript} role="status">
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
