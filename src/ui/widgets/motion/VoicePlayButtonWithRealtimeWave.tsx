/*
 * Combines a play or pause sign, a wave and the duration in one button. All of it follows from
 * `isPlaying`, so a tap changes nothing here until the caller passes a new value. The moving bars
 * are only mounted during playback and get new random heights each time.
 */
import { S } from '../../../l10n/S'
import { SvgIcon } from '../SvgIcon'
import { TapHigh } from '../TapHigh'
import { AudioWaveVisualizerRealtime } from './AudioWaveVisualizerRealtime'
import styles from './VoicePlayButtonWithRealtimeWave.module.css'

interface Props {
  isPlaying: boolean
  /** Duration, such as "7''". */
  label: string
  /**
   * Called for starting as well as stopping, so the caller has to tell them apart by its own
   * state.
   */
  onTap: () => void
}

/** Play button of a voice message. The caller handles the playback. */
export function VoicePlayButtonWithRealtimeWave({ isPlaying, label, onTap }: Props) {
  return (
    <TapHigh
      className={styles.pill}
      onTap={onTap}
      aria-label={`${S.current.voice} ${label}`}
      aria-pressed={isPlaying}
    >
      <svg viewBox="0 0 20 20" aria-hidden>
        <path d={isPlaying ? 'M6 4h2.6v12H6zM11.4 4H14v12h-2.6z' : 'M6.5 3.8v12.4L16 10z'} />
      </svg>
      <span className={styles.wave}>
        {isPlaying ? <AudioWaveVisualizerRealtime isPlaying /> : <SvgIcon name="icon_audio_wave" size={16} />}
      </span>
      {label}
    </TapHigh>
  )
}
