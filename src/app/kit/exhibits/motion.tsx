/*
 * Shows text widgets and animated indicators with fixed content. Two small components hold the
 * state that the voice button and the dictation wave need from their parent, so both can be
 * operated although nothing is played or recorded here.
 */
import { useState } from 'react'
import { AudioWaveWidget } from '../../../conversation/composer/voice/AudioWaveWidget'
import { AnimatedWaveText } from '../../../ui/widgets/motion/AnimatedWaveText'
import { VoicePlayButtonWithRealtimeWave } from '../../../ui/widgets/motion/VoicePlayButtonWithRealtimeWave'
import { ZorviThinkingWidget } from '../../../ui/widgets/motion/ZorviThinkingWidget'
import { Spinner } from '../../../ui/widgets/Spinner'
import { CommonRichText } from '../../../ui/widgets/text/CommonRichText'
import { Example } from '../Exhibit'

/**
 * Nine copies of the sentence make about 600 characters, enough to pass the four-line limit at
 * ordinary widths.
 */
const longText = Array.from(
  { length: 9 },
  () => 'The tide comes in, the tide goes out, and nobody has to remind it.',
).join(' ')

export const exhibit = {
  title: 'Text and motion',
  render: () => (
    <>
      <Example name="CommonRichText, short and long">
        <CommonRichText maxLines={3}>
          <span style={{ color: '#00d4fd' }}>@Ana</span> see you at eight
        </CommonRichText>
        <CommonRichText maxLines={4}>{longText}</CommonRichText>
      </Example>
      <Example name="AnimatedWaveText, ZorviThinkingWidget, Spinner">
        <AnimatedWaveText
          text="Searching the web for tide tables"
          colors={['#a5a5a5', '#0000001f', '#a5a5a5']}
        />
        <ZorviThinkingWidget text="Zorvi" />
        <Spinner size={20} />
      </Example>
      <Example name="VoicePlayButtonWithRealtimeWave">
        <VoiceButtonExample />
      </Example>
      <Example name="AudioWaveWidget">
        <DictationExample />
      </Example>
    </>
  ),
}

/**
 * The button doesn't keep its own playing state; each tap flips the flag here and passes it back
 * in.
 */
function VoiceButtonExample() {
  const [isPlaying, setPlaying] = useState(false)
  return (
    <VoicePlayButtonWithRealtimeWave isPlaying={isPlaying} label="7''" onTap={() => setPlaying(!isPlaying)} />
  )
}

/**
 * One flag stands for the whole dictation. Stopping sets it and supplies the finished transcript
 * in the same render, and cancelling clears both, so the example can be run again.
 */
function DictationExample() {
  const [isFinishing, setFinishing] = useState(false)
  return (
    <div style={{ width: '100%' }}>
      <AudioWaveWidget
        transcript={isFinishing ? 'See you at eight, and bring the big speaker' : ''}
        isFinishing={isFinishing}
        onStop={() => setFinishing(true)}
        onCancel={() => setFinishing(false)}
      />
    </div>
  )
}
