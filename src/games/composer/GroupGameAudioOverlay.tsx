/*
 * Draws whatever state the `PushToTalk` object is in: a spinner while starting, then the live
 * transcript with a wave, and finally a text field for corrections. The components keep almost no
 * state of their own; they observe that object and call its methods to change the text, submit or
 * close. In return, the round buttons register their DOM elements with it, and it tells through
 * `activeTarget` which of them to highlight and which tip to show.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { SvgName } from '../../ui/pictures/SvgName'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { fadeOutClone } from '../fadeOutClone'
import styles from './GroupGameAudioOverlay.module.css'
import type { PushToTalk } from './PushToTalk'

/** Covers the game during push-to-talk. Shows the recognized text, and buttons to cancel or edit it. */
export const GroupGameAudioOverlay = observer(function GroupGameAudioOverlay({
  pushToTalk,
}: {
  pushToTalk: PushToTalk
}) {
  // The inner component is mounted only while push-to-talk is open, so its mount and unmount
  // effects run once per opening.
  return pushToTalk.isOpen ? <PushToTalkOverlay pushToTalk={pushToTalk} /> : null
})

const PushToTalkOverlay = observer(function PushToTalkOverlay({ pushToTalk }: { pushToTalk: PushToTalk }) {
  const { state, activeTarget, text } = pushToTalk
  // Also the key of the transcript box below. When it flips, React builds a new box instead of
  // reusing the old element.
  const isEditing = state === 'editing'
  const box = useRef<HTMLDivElement>(null)
  // Runs only on unmount. It has to be a layout effect: its cleanup runs while the element is
  // still in the document and the ref is set, whereas the cleanup of a normal effect would find
  // the ref already null. The spinner and the overlay share the ref, so closing works in either
  // state.
  useLayoutEffect(() => () => fadeOutClone(box.current!, 200), [])
  // While editing, the back action closes the overlay instead of leaving the page. The function
  // returned by `pushBackHandler` serves as the effect's cleanup, so the handler goes away with
  // the editing state.
  useEffect(
    () => (isEditing ? navigator.pushBackHandler(() => pushToTalk.close()) : undefined),
    [isEditing, pushToTalk],
  )
  if (state === 'starting') {
    return (
      <div ref={box} className={styles.starting}>
        <Spinner size={40} />
      </div>
    )
  }
  return (
    // biome-ignore lint/a11y: only keeps taps from reaching the game
    <div
      ref={box}
      className={styles.overlay}
      data-editing={isEditing || undefined}
      onClick={(e) => e.stopPropagation()}
    >
      <span className={styles.label} data-shown={!!text || undefined} aria-hidden>
        {S.current.refineText}
      </span>
      <div key={String(isEditing)} className={styles.transcript} data-empty={!text || undefined}>
        {isEditing ? (
          <TranscriptEditor pushToTalk={pushToTalk} />
        ) : (
          <>
            {text && <Transcript text={text} />}
            <GroupGameAudioWaveBar />
          </>
        )}
      </div>
      <div className={styles.buttons}>
        <DropTarget
          pushToTalk={pushToTalk}
          name="close"
          icon="ic_group_game_audio_close"
          label={S.current.cancel}
        />
        {isEditing ? (
          <button
            type="button"
            className={styles.button}
            data-on={!!text.trim()}
            disabled={!text.trim()}
            aria-label={S.current.send}
            onClick={() => pushToTalk.submit(text)}
          >
            <SvgIcon name="ic_group_game_audio_send" size={24} />
          </button>
        ) : (
          <DropTarget
            pushToTalk={pushToTalk}
            name="edit"
            icon="ic_group_game_audio_edit"
            label={S.current.refineText}
          />
        )}
      </div>
      {!isEditing && (
        <p className={styles.tip}>
          {activeTarget === 'edit'
            ? S.current.releaseToEditText
            : activeTarget === 'close'
              ? S.current.cancel
              : S.current.releaseToSend}
        </p>
      )}
    </div>
  )
})

/** Scrolls to the latest words. */
function Transcript({ text }: { text: string }) {
  const box = useRef<HTMLParagraphElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: scrolls when the text changes
  useEffect(() => {
    // `scrollHeight` is more than the box can scroll, and the browser limits it to the end.
    box.current!.scrollTo({ top: box.current!.scrollHeight, behavior: 'smooth' })
  }, [text])
  return <p ref={box}>{text}</p>
}

const TranscriptEditor = observer(function TranscriptEditor({ pushToTalk }: { pushToTalk: PushToTalk }) {
  const field = useRef<HTMLTextAreaElement>(null)
  // Fixed when the editor opens. Otherwise, a user who deletes the recognized text to type anew
  // would be told that no words were recognized.
  const [hasRecognizedText] = useState(pushToTalk.text !== '')
  // Put the cursor at the end, where most users continue.
  useLayoutEffect(() => {
    const { value, scrollHeight } = field.current!
    field.current!.focus()
    field.current!.setSelectionRange(value.length, value.length)
    field.current!.scrollTop = scrollHeight
  }, [])
  return (
    <textarea
      ref={field}
      rows={3}
      value={pushToTalk.text}
      aria-label={S.current.refineText}
      placeholder={hasRecognizedText ? undefined : S.current.unableToRecognizeWords}
      onChange={({ target }) => pushToTalk.setText(target.value)}
    />
  )
})

interface DropTargetProps {
  pushToTalk: PushToTalk
  /**
   * Used as the key in `targetElements` and compared with `activeTarget`, so both sides must use
   * the same names.
   */
  name: 'close' | 'edit'
  icon: SvgName
  label: string
}

/**
 * A plain click acts only on the close button, which is the one that stays during editing. The
 * edit button does nothing when clicked.
 */
const DropTarget = observer(function DropTarget({ pushToTalk, name, icon, label }: DropTargetProps) {
  return (
    <button
      ref={(element) => {
        // This function is new on each render, so React first runs the previous cleanup and then
        // registers the element again. When editing starts, the edit button is replaced by the
        // send button, and its entry disappears from the map.
        if (element) pushToTalk.targetElements.set(name, element)
        return () => void pushToTalk.targetElements.delete(name)
      }}
      type="button"
      className={styles.button}
      data-on={pushToTalk.activeTarget === name}
      aria-label={label}
      onClick={() => name === 'close' && pushToTalk.close()}
    >
      <SvgIcon name={icon} size={24} />
    </button>
  )
})

const waveBars = Array.from({ length: 9 }, (_, index) => index)

/** Sound wave animation. Each bar has its own speed, so that they seem to move randomly. */
function GroupGameAudioWaveBar() {
  // Bars 0 to 3 take 300, 373, 446 and 319 ms per round. The negative delays start each bar
  // partway through its animation, so they are out of step from the first frame and none has to
  // wait.
  return (
    <div className={styles.wave} aria-hidden>
      {waveBars.map((bar) => (
        <i
          key={bar}
          style={{ animationDuration: `${300 + ((bar * 73) % 200)}ms`, animationDelay: `${-bar * 100}ms` }}
        />
      ))}
    </div>
  )
}
