import { scaledLength } from '../look/scaledLength'
import type { SvgName } from '../pictures/SvgName'
import { svgUrl } from '../pictures/svgUrl'
import styles from './SvgIcon.module.css'

interface Props {
  name: SvgName
  size: number
  /** Tints the whole icon, which keeps its own colors by default. */
  color?: string
  className?: string
}

/** Square icon that screen readers ignore. Label the button around it instead. */
export function SvgIcon({ name, size, color, className = '' }: Props) {
  const box = { width: scaledLength(size), height: scaledLength(size) }
  if (!color) return <img className={`${styles.icon} ${className}`} src={svgUrl(name)} alt="" style={box} />
  // Older browsers only know the prefixed property.
  const style = { ...box, backgroundColor: color, WebkitMaskImage: `url(${svgUrl(name)})` }
  return <span className={`${styles.icon} ${styles.tinted} ${className}`} style={style} />
}
