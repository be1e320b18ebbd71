/*
 * Connects a dictation to its waveform view, rendering again when the observed transcript or
 * finishing state changes, and passes button clicks back.
 */
import { observer } from 'mobx-react-lite'
import type { AudioWaveLogic } from './AudioWaveLogic'
import { AudioWaveWidget } from './AudioWaveWidget'

export default observer(function DictationView({ dictation }: { dictation: AudioWaveLogic }) {
  return (
    <AudioWaveWidget
      transcript={dictation.transcript}
      isFinishing={dictation.isFinishing}
      onStop={() => dictation.stop()}
      onCancel={() => dictation.cancel()}
    />
  )
})
