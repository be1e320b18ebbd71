import { observer } from 'mobx-react-lite'
import { useLayoutEffect, useRef } from 'react'
import { S } from '../../../l10n/S'
import type { MentionField } from './MentionField'
import styles from './MentionFieldView.module.css'

interface Props {
  field: MentionField
  onFocus: () => void
}

/**
 * A textarea, because keyboards know no surface better: they compose, correct and replace words in it without any help
 * of ours. Behind it lies its text once more, unseen: it makes the field grow, and shows where somebody is mentioned.
 */
export const MentionFieldView = observer(function MentionFieldView({ field, onFocus }: Props) {
  const textarea = useRef<HTMLTextAreaElement>(null)
  useLayoutEffect(() => field.attach(textarea.current!), [field])

  return (
    <div className={styles.scroller}>
      <div className={styles.text}>
        <Shadow field={field} />
        <textarea
          ref={textarea}
          rows={1}
          autoCapitalize="sentences"
          enterKeyHint="enter"
          aria-label={S.current.message}
          onInput={() => field.edited()}
          onFocus={onFocus}
        />
      </div>
    </div>
  )
})

const Shadow = observer(function Shadow({ field: { text, positions } }: { field: MentionField }) {
  let end = 0
  return (
    <div className={styles.shadow} aria-hidden>
      {positions.map(({ start, name }) => {
        const before = text.slice(end, start)
        end = start + 1 + name.length
        return [before, <mark key={start}>@{name}</mark>]
      })}
      {text.slice(end)}
      {/* A line break at the end has a line behind it */}
      {'\u200b'}
    </div>
  )
})
