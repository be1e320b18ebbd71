/*
 * Draws a picture and a label inside one button, so a tap on either calls `onTap`, and the label
 * names the button for screen readers.
 */
import type { PictureName } from '../pictures/PictureName'
import { PictureIcon } from './PictureIcon'
import styles from './RoundAction.module.css'

interface Props {
  icon: PictureName
  label: string
  onTap: () => void
}

/** A round glass button with its name below it. */
export function RoundAction({ icon, label, onTap }: Props) {
  return (
    <button type="button" className={styles.action} onClick={onTap}>
      <span>
        <PictureIcon name={icon} size={24} />
      </span>
      {label}
    </button>
  )
}
