/*
 * Draws an `SvgIcon` in its own colors and a label in one button. Both react to taps, and the
 * label is the button's accessible name.
 */
import type { SvgName } from '../pictures/SvgName'
import styles from './RoundIconButton.module.css'
import { SvgIcon } from './SvgIcon'

interface Props {
  icon: SvgName
  label: string
  onTap: () => void
}

/** Round button with its label below. */
export function RoundIconButton({ icon, label, onTap }: Props) {
  return (
    <button type="button" className={styles.action} onClick={onTap}>
      <span>
        <SvgIcon name={icon} size={24} />
      </span>
      {label}
    </button>
  )
}
