import { type InputHTMLAttributes, type ReactNode, useId } from 'react'
import type { SvgName } from '../../ui/pictures/SvgName'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './TextField.module.css'

interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, 'onChange'> {
  icon: SvgName
  /** For screen readers. */
  label: string
  value: string
  onChanged: (text: string) => void
  /** The error message, if the text is invalid. */
  error?: string | false
  /** Shown at the end of the field. */
  trailing?: ReactNode
}

/** A text field that reserves space for its error message, to avoid layout shifts while typing. */
export function TextField({ icon, label, value, onChanged, error, trailing, ...attributes }: Props) {
  const errorId = useId()
  return (
    <div>
      <label className={`${styles.box} ${error ? styles.invalid : ''}`}>
        <SvgIcon name={icon} size={22} className={styles.icon} />
        <input
          aria-label={label}
          aria-invalid={Boolean(error)}
          aria-describedby={error ? errorId : undefined}
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="next"
          {...attributes}
          value={value}
          onChange={(event) => onChanged(event.target.value)}
        />
        {trailing}
      </label>
      <p className={styles.error} id={errorId} role="alert">
        {error}
      </p>
    </div>
  )
}
