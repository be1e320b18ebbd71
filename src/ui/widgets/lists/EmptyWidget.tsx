import { units } from '../../look/units'
import type { PictureName } from '../../pictures/PictureName'
import { picture } from '../../pictures/picture'
import styles from './EmptyWidget.module.css'

interface Props {
  image: PictureName
  imageWidth: number
  text: string
  topPadding: number
}

/** In place of a list that has nothing in it. */
export function EmptyWidget({ image, imageWidth, text, topPadding }: Props) {
  return (
    <div className={styles.empty} style={{ paddingTop: units(topPadding) }}>
      <img src={picture(image)} alt="" style={{ width: units(imageWidth) }} />
      {text}
    </div>
  )
}
