import type { SvgName } from '../../pictures/SvgName'
import { SvgIcon } from '../SvgIcon'
import { TapHigh } from '../TapHigh'
import styles from './CommonIconWidget.module.css'

interface Props {
  icon: SvgName
  onTap: () => void
  /** For screen readers. */
  label: string
}

/** Round translucent button on top of an image. */
export function CommonIconWidget({ icon, onTap, label }: Props) {
  return (
    <TapHigh className={styles.button} onTap={onTap} aria-label={label}>
      <SvgIcon name={icon} size={24} />
    </TapHigh>
  )
}
