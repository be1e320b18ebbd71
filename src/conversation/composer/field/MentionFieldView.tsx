import { observer } from 'mobx-react-lite'
import { type KeyboardEvent, type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { S } from '../../../l10n/S'
import { hasMouse } from '../../../ui/screen/hasMouse'
import { isEnterKey } from '../../../ui/screen/isEnterKey'
import type { MentionField } from './MentionField'
import styles from './MentionFieldView.module.css'

const supportsFieldSizing = globalThis.CSS?.supports?.('field-sizing', 'content')

interface Props {
  field: MentionField
  onFocus: () => void
  /** Called on Enter, but only with a mouse. Shift+Enter inserts a line break, and so does Enter on phones. */
  onSend: () => void
}

/**
 * A plain textarea, because keyboards handle it best: composition, autocorrect and word replacement work without extra
 * code. Typing doesn't re-render this component.
 */
export const MentionFieldView = observer(function MentionFieldView({ field, onFocus, onSend }: Props) {
  const textarea = useRef<HTMLTextAreaElement>(null)
  useLayoutEffect(() => field.attachTextarea(textarea.current!), [field])
  useEffect(() => {
    if (hasMouse()) textarea.current!.focus({ preventScroll: true })
  }, [])
  const handleKeyDown = (event: KeyboardEvent) => {
    if (!isEnterKey(event) || event.shiftKey || !hasMouse()) return
    // Enter picks a user from the list.
    if (field.mentionQuery) return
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
        onKeyDown={handleKeyDown}
      />
      <MentionHighlights field={field} textarea={textarea} />
      {!supportsFieldSizing && <TextareaSizer field={field} />}
    </div>
  )
})

/** Hidden copy of the text that makes the textarea grow in browsers without `field-sizing`. */
const TextareaSizer = observer(function TextareaSizer({ field: { text } }: { field: MentionField }) {
  return (
    <div className={styles.sizer} aria-hidden>
      {/* The zero-width space gives an empty last line its height */}
      {`${text}\u200b`}
    </div>
  )
})

/** Invisible copy of the text behind the textarea, which highlights the mentions. Only rendered if there are any. */
const MentionHighlights = observer(function MentionHighlights({
  field: { highlightParts },
  textarea,
}: {
  field: MentionField
  textarea: RefObject<HTMLTextAreaElement | null>
}) {
  const text = useRef<HTMLDivElement>(null)
  const hasHighlights = highlightParts.length > 0
  useLayoutEffect(() => {
    if (!hasHighlights) return
    const textareaElement = textarea.current!
    const syncScroll = () => {
      text.current!.style.translate = `0 ${-textareaElement.scrollTop}px`
    }
    syncScroll()
    textareaElement.addEventListener('scroll', syncScroll, { passive: true })
    return () => textareaElement.removeEventListener('scroll', syncScroll)
  }, [hasHighlights, textarea])

  if (!hasHighlights) return null
  return (
    <div className={styles.marks} aria-hidden>
      <div ref={text}>
        {highlightParts.map((part, index) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: the parts have no identity other than their position
          index % 2 === 0 ? part : <mark key={index}>{part}</mark>,
        )}
      </div>
    </div>
  )
})
