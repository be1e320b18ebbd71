import { parseSources } from '../../model/answer/SourceTag'
import { openWebPage } from '../../ui/media/web/openWebPage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { SiteIcon } from './SiteIcon'
import styles from './Sources.module.css'

const maxShown = 3

/** Web pages that the assistant has come upon; a tap opens one. */
export function SourceLinks({ json }: { json: string }) {
  const sources = parseSources(json) ?? []
  const others = sources.length - maxShown
  if (sources.length === 0) return null
  return (
    <div className={styles.links}>
      {sources.slice(0, maxShown).map(({ name, url, favicon }, index) => (
        <TapHigh
          // biome-ignore lint/suspicious/noArrayIndexKey: one page may be named twice
          key={index}
          className={styles.link}
          onTap={url ? () => openWebPage({ url, title: name }) : undefined}
        >
          <SiteIcon url={favicon} size={20} />
          <span>{name}</span>
        </TapHigh>
      ))}
      {others > 0 && <span className={styles.otherLinks}>+ {others} sources</span>}
    </div>
  )
}
