/*
 * Spins an icon by setting the time per turn on an animated wrapper, so a larger `duration` turns
 * it more slowly.
 */
import type { SvgName } from '../../pictures/SvgName'
import { SvgIcon } from '../SvgIcon'
import styles from './RotatingLoadingImage.module.css'

interface Props {
  name: SvgName
  size: number
  /** Duration of one turn in ms. */
  duration?: number
}

export function RotatingLoadingImage({ name, size, duration = 1500 }: Props) {
  return (
    <span className={styles.turning} style={{ animationDuration: `${duration}ms` }}>
      <SvgIcon name={name} size={size} />
    </span>
  )
}
