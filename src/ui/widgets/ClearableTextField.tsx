/*
 * Renders a controlled text input with a button that empties it. The parent owns the text: typing
 * and the button both report through `onChanged`, and the field changes only when a new `value`
 * comes back. The other input props are spread last, so they override defaults such as `type`.
 */
import { type ComponentProps, type ReactNode, type Ref, useRef } from 'react'
import { S } from '../../l10n/S'
import styles from './ClearableTextField.module.css'
import { SvgIcon } from './SvgIcon'

interface Props extends Omit<ComponentProps<'input'>, 'onChange' | 'value' | 'ref'> {
  value: string
  onChanged: (text: string) => void
  leadingIcon?: ReactNode
  ref?: Ref<HTMLInputElement>
}

export function ClearableTextField({ value, onChanged, leadingIcon, ref, ...input }: Props) {
  const label = useRef<HTMLLabelElement>(null)
  const clear = () => {
    onChanged('')
    // Found through the label, since `ref` belongs to the caller and may be missing.
    label.current!.querySelector('input')!.focus()
  }
  return (
    <label ref={label} className={styles.field}>
      {leadingIcon}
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
          <SvgIcon name="edit_close" size={16} />
        </button>
      )}
    </label>
  )
}
