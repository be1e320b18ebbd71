import type { SvgName } from '../../pictures/SvgName'
import { SvgIcon } from '../SvgIcon'
import { TapHigh } from '../TapHigh'
import styles from './CommonIconWidget.module.css'

interface Props {
  icon: SvgName
  onTap: () => void
  /** What the button does, for those who don't see it. */
  label: string
}

/** A round glass button over a picture. */
export function CommonIconWidget({ icon, onTap, label }: Props) {
  return (
    <TapHigh className={styles.button} onTap={onTap} aria-label={label}>
      <SvgIcon name={icon} size={24} />
    </TapHigh>
  )
}
