/*
 * Draws a full circle with a quarter arc over it, from the top to the right, both in a 24-unit
 * view box scaled to `size`.
 */
import { scaledLength } from '../look/scaledLength'
import styles from './Spinner.module.css'

interface Props {
  size: number
  color?: string
}

export function Spinner({ size, color = '#fff' }: Props) {
  return (
    <svg
      className={styles.spinner}
      viewBox="0 0 24 24"
      style={{ width: scaledLength(size), height: scaledLength(size), stroke: color }}
      aria-hidden
    >
      <circle cx="12" cy="12" r="10" />
      <path d="M12 2a10 10 0 0 1 10 10" />
    </svg>
  )
}
