import type { HTMLAttributes, InputHTMLAttributes } from 'react'
import { scaledFontSize } from '../look/scaledLength'
import styles from './EditText.module.css'

type FieldProps = Pick<InputHTMLAttributes<HTMLInputElement>, 'type' | 'autoComplete' | 'maxLength' | 'name'>

interface Props extends FieldProps, Omit<HTMLAttributes<HTMLElement>, 'onChange'> {
  value: string
  onChanged: (text: string) => void
  hintText: string
  hintColor?: string
  /** Lines up to which the field grows with its text; unlimited by default. 1 makes it a single-line input. */
  maxLine?: number
  size?: number
  textColor?: string
}

/** Text field without a border. Style it with `className`. */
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
  const commonProps = {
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
  return maxLine === 1 ? <input type="text" {...commonProps} /> : <textarea rows={1} {...commonProps} />
}
