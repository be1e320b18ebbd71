/*
 * Shows a message's voice as a button with its length in whole seconds, and downloads the audio
 * once the button is near the viewport. The widget keeps no playback state: it derives it from the
 * shared player, so all widgets with the same uri change together.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import type { VoiceBean } from '../model/message/VoiceBean'
import { AudioCacheManager } from '../platform/media/AudioCacheManager'
import { whenNearViewport } from '../ui/screen/whenNearViewport'
import { VoicePlayButtonWithRealtimeWave } from '../ui/widgets/motion/VoicePlayButtonWithRealtimeWave'
import { VoicePlayerManagerMulti } from './VoicePlayerManagerMulti'
import styles from './VoiceWidget.module.css'

/** Plays the voice of a message. Only one voice plays at a time. */
export const VoiceWidget = observer(function VoiceWidget({
  voice: { uri = '', duration = 0 },
}: {
  voice: VoiceBean
}) {
  const element = useRef<HTMLDivElement>(null)
  // Returns what `whenNearViewport` returns, which React calls as the cleanup when the uri changes
  // or the widget unmounts.
  useEffect(
    () => whenNearViewport(element.current!, () => void (uri && AudioCacheManager.download(uri))),
    [uri],
  )
  const player = VoicePlayerManagerMulti.instance
  const state = player.currentUrl === uri ? player.currentState : 'stopped'
  // While loading, `playVoice` would try to resume a voice that hasn't started.
  const handleTap = () => {
    if (uri && state !== 'loading') player.playVoice(uri)
  }
  return (
    <div ref={element} className={styles.voice}>
      <VoicePlayButtonWithRealtimeWave
        isPlaying={state === 'playing'}
        label={`${Math.trunc(duration)}''`}
        onTap={handleTap}
      />
    </div>
  )
})
