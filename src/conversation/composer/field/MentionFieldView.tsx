import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { S } from '../../../l10n/S'
import { hasMouse } from '../../../ui/screen/hasMouse'
import type { MentionField } from './MentionField'
import styles from './MentionFieldView.module.css'

const supportsFieldSizing = globalThis.CSS?.supports?.('field-sizing', 'content')

interface Props {
  field: MentionField
  onFocus: () => void
  /** At a desk, Enter sends and Shift+Enter begins a new line; on a phone, Enter begins one. */
  onSend: () => void
}

/**
 * A textarea, because keyboards know no surface better: they compose, correct and replace words in it without any help
 * of ours. Nothing is drawn anew with a key press.
 */
export const MentionFieldView = observer(function MentionFieldView({ field, onFocus, onSend }: Props) {
  const textarea = useRef<HTMLTextAreaElement>(null)
  useLayoutEffect(() => field.attachTextarea(textarea.current!), [field])
  useEffect(() => {
    if (hasMouse()) textarea.current!.focus({ preventScroll: true })
  }, [])
  const keyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing || !hasMouse()) return
    // There, Enter chooses somebody.
    if (field.mentionSearch) return
    event.preventDefault()
    onSend()
  }

  return (
    <div className={styles.field} dir={field.direction}>
      <textarea
        ref={textarea}
        rows={1}
        autoCapitalize="sentences"
        enterKeyHint="enter"
        aria-label={S.current.message}
        onInput={({ nativeEvent }) => field.handleInput((nativeEvent as InputEvent).data ?? '')}
        onFocus={onFocus}
        onKeyDown={keyDown}
      />
      <MentionHighlights field={field} textarea={textarea} />
      {!supportsFieldSizing && <TextareaSizer field={field} />}
    </div>
  )
})

/** Lies behind a textarea that would keep its height, and makes room for its text. */
const TextareaSizer = observer(function Room({ field: { text } }: { field: MentionField }) {
  return (
    <div className={styles.room} aria-hidden>
      {/* A line that is empty has a height, too */}
      {`${text}\u200b`}
    </div>
  )
})

/** While somebody is mentioned, the text lies behind the textarea once more, unseen, and marks the names. */
const MentionHighlights = observer(function Marks({
  field: { highlightParts },
  textarea,
}: {
  field: MentionField
  textarea: RefObject<HTMLTextAreaElement | null>
}) {
  const text = useRef<HTMLDivElement>(null)
  const hasMarks = highlightParts.length > 0
  useLayoutEffect(() => {
    if (!hasMarks) return
    const scroller = textarea.current!
    const follow = () => {
      text.current!.style.translate = `0 ${-scroller.scrollTop}px`
    }
    follow()
    scroller.addEventListener('scroll', follow, { passive: true })
    return () => scroller.removeEventListener('scroll', follow)
  }, [hasMarks, textarea])

  if (!hasMarks) return null
  return (
    <div className={styles.marks} aria-hidden>
      <div ref={text}>
        {highlightParts.map((piece, index) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no identity but their place
          index % 2 === 0 ? piece : <mark key={index}>{piece}</mark>,
        )}
      </div>
    </div>
  )
})
