import type { PictureName } from '../../../ui/pictures/PictureName'
import { picture } from '../../../ui/pictures/picture'
import styles from './pictures.module.css'

const names = Object.keys(import.meta.glob('/public/pictures/*.svg')).map(
  (path) => path.replace(/^.*\/|\.svg$/g, '') as PictureName,
)

export const exhibit = {
  title: 'Drawings',
  render: () => (
    <div className={styles.sheet}>
      {names.map((name) => (
        <figure key={name}>
          <img src={picture(name)} alt="" loading="lazy" />
          <figcaption>{name}</figcaption>
        </figure>
      ))}
    </div>
  ),
}
