/*
 * Shows each SVG in the pictures folder above its name, in a list built from the files themselves.
 */
import type { SvgName } from '../../../ui/pictures/SvgName'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import styles from './pictures.module.css'

/**
 * Only the keys matter, the loaders are never called: `/public/pictures/cat.svg` becomes `cat`.
 */
const illustrationNames = Object.keys(import.meta.glob('/public/pictures/*.svg')).map(
  (path) => path.replace(/^.*\/|\.svg$/g, '') as SvgName,
)

export const exhibit = {
  title: 'Illustrations',
  render: () => (
    <div className={styles.sheet}>
      {illustrationNames.map((name) => (
        <figure key={name}>
          <img src={svgUrl(name)} alt="" loading="lazy" />
          <figcaption>{name}</figcaption>
        </figure>
      ))}
    </div>
  ),
}
