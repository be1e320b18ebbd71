import type { HTMLAttributes, InputHTMLAttributes } from 'react'
import { scaledFontSize } from '../look/scaledLength'
import styles from './EditText.module.css'

type FieldProps = Pick<InputHTMLAttributes<HTMLInputElement>, 'type' | 'autoComplete' | 'maxLength' | 'name'>

interface Props extends FieldProps, Omit<HTMLAttributes<HTMLElement>, 'onChange'> {
  value: string
  onChanged: (text: string) => void
  hintText: string
  hintColor?: string
  /** How many lines show; absent, the field grows with its text. One line scrolls sideways. */
  maxLine?: number
  size?: number
  textColor?: string
}

/** A plain field for text, without a frame: whoever places it gives it one. */
export function EditText({
  value,
  onChanged,
  hintText,
  hintColor = '#988b9a',
  maxLine,
  size = 16,
  textColor = '#fff',
  className = '',
  ...attributes
}: Props) {
  const common = {
    ...attributes,
    className: `${styles.field} ${className}`,
    style: {
      color: textColor,
      fontSize: scaledFontSize(size || 16),
      '--hint': hintColor,
      '--lines': maxLine,
    } as React.CSSProperties,
    value,
    placeholder: hintText,
    onChange: (event: { target: { value: string } }) => onChanged(event.target.value),
  }
  return maxLine === 1 ? <input type="text" {...common} /> : <textarea rows={1} {...common} />
}
