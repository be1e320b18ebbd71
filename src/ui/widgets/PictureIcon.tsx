import { units } from '../look/units'
import type { PictureName } from '../pictures/PictureName'
import { picture } from '../pictures/picture'
import styles from './PictureIcon.module.css'

interface Props {
  name: PictureName
  size: number
  /** Draws the whole picture in one colour; absent, it keeps its own. */
  color?: string
  className?: string
}

/** One of the app's drawings at the size of an icon. Says nothing to a screen reader: the button around it does. */
export function PictureIcon({ name, size, color, className = '' }: Props) {
  const box = { width: units(size), height: units(size) }
  if (!color) return <img className={`${styles.icon} ${className}`} src={picture(name)} alt="" style={box} />
  // By this name older browsers know it, too.
  const style = { ...box, backgroundColor: color, WebkitMaskImage: `url(${picture(name)})` }
  return <span className={`${styles.icon} ${styles.tinted} ${className}`} style={style} />
}
