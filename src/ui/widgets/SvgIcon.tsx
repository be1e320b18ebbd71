import { scaledLength } from '../look/scaledLength'
import type { SvgName } from '../pictures/SvgName'
import { svgUrl } from '../pictures/svgUrl'
import styles from './SvgIcon.module.css'

interface Props {
  name: SvgName
  size: number
  /** Draws the whole picture in one colour; absent, it keeps its own. */
  color?: string
  className?: string
}

/** One of the app's drawings at the size of an icon. Says nothing to a screen reader: the button around it does. */
export function SvgIcon({ name, size, color, className = '' }: Props) {
  const box = { width: scaledLength(size), height: scaledLength(size) }
  if (!color) return <img className={`${styles.icon} ${className}`} src={svgUrl(name)} alt="" style={box} />
  // By this name older browsers know it, too.
  const style = { ...box, backgroundColor: color, WebkitMaskImage: `url(${svgUrl(name)})` }
  return <span className={`${styles.icon} ${styles.tinted} ${className}`} style={style} />
}
