/*
 * Shows a site's small round icon, with a muted spot while it loads or if it fails.
 */
import { faviconUrl } from '../../../core/environment/faviconUrl'
import styles from './CommonSourceImageWidget.module.css'
import { NetworkImage } from './NetworkImage'

/** Favicon of the web page's site. */
export function CommonSourceImageWidget({ url }: { url: string }) {
  const icon = faviconUrl(url)
  // Without an icon address, not even the muted spot is drawn.
  if (!icon) return null
  const fallback = <span className={styles.muted} />
  return (
    <NetworkImage url={icon} width={16} height={16} radius={8} placeholder={fallback} errorView={fallback} />
  )
}
