/*
 * Renders a labelled input whose text lives in the parent. Typing and the clear button go the same
 * way, through `onChanged`, and show once the parent passes the new `value`. Props in `input` come
 * after the defaults and replace them, for example `enterKeyHint`.
 */
import { type ComponentProps, type ReactNode, type Ref, useRef } from 'react'
import { S } from '../../l10n/S'
import styles from './LineField.module.css'
import { PictureIcon } from './PictureIcon'

interface Props extends Omit<ComponentProps<'input'>, 'onChange' | 'value' | 'ref'> {
  value: string
  onChanged: (text: string) => void
  /** Before the text. */
  picture?: ReactNode
  ref?: Ref<HTMLInputElement>
}

/** A line to write a name on, with a way to empty it. */
export function LineField({ value, onChanged, picture, ref, ...input }: Props) {
  const label = useRef<HTMLLabelElement>(null)
  const clear = () => {
    onChanged('')
    // The clear button disappears once `value` is empty, so focus goes to the input and the user
    // can type on.
    label.current!.querySelector('input')!.focus()
  }
  return (
    <label ref={label} className={styles.field}>
      {picture}
      <input
        ref={ref}
        type="text"
        enterKeyHint="done"
        autoComplete="off"
        aria-label={input.placeholder}
        value={value}
        onChange={({ target }) => onChanged(target.value)}
        {...input}
      />
      {value && (
        <button type="button" aria-label={S.current.clear} onClick={clear}>
          <PictureIcon name="edit_close" size={16} />
        </button>
      )}
    </label>
  )
}
