import { type InputHTMLAttributes, type ReactNode, useId } from 'react'
import type { SvgName } from '../../ui/pictures/SvgName'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './TextField.module.css'

interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, 'onChange'> {
  icon: SvgName
  /** What the field is for, to those who don't see the icon. */
  label: string
  value: string
  onChanged: (text: string) => void
  /** What is wrong with the text, if anything is. */
  error?: string | false
  /** Stands at the field's end. */
  trailing?: ReactNode
}

/** A line to fill in. Room for its error is kept free, so that nothing moves while somebody types. */
export function TextField({ icon, label, value, onChanged, error, trailing, ...attributes }: Props) {
  const errorId = useId()
  return (
    <div>
      <label className={`${styles.box} ${error ? styles.wrong : ''}`}>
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
