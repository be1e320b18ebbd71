/*
 * Draws the icon of a website at a given size, with a drawn globe as the replacement when the
 * image fails.
 */
import { UrlImage } from '../../ui/widgets/images/UrlImage'
import styles from './Sources.module.css'

/**
 * Unless given, `radius` is half of `size`, which makes a circle: 8 for 16.
 */
interface Props {
  /** Empty if unknown. */
  url: string
  size?: number
  radius?: number
}

/** The favicon of a website, or a globe. */
export function SiteIcon({ url, size = 16, radius = size / 2 }: Props) {
  return <UrlImage url={url} width={size} height={size} radius={radius} errorWidget={<GlobeIcon />} />
}

export function GlobeIcon() {
  return (
    <svg className={styles.globe} viewBox="0 0 16 16" aria-hidden>
      <circle cx="8" cy="8" r="6.2" />
      <path d="M1.8 8h12.4M8 1.8c4.4 4.6 4.4 7.8 0 12.4-4.4-4.6-4.4-7.8 0-12.4z" />
    </svg>
  )
}
