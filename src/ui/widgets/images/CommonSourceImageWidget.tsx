import { faviconUrl } from '../../../core/environment/faviconUrl'
import styles from './CommonSourceImageWidget.module.css'
import { NetworkImage } from './NetworkImage'

/** The small sign of the web site that a page belongs to. */
export function CommonSourceImageWidget({ url }: { url: string }) {
  const icon = faviconUrl(url)
  if (!icon) return null
  const muted = <span className={styles.muted} />
  return <NetworkImage url={icon} width={16} height={16} radius={8} placeholder={muted} errorView={muted} />
}
