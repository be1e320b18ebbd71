import type { SourceTag } from '../../model/answer/SourceTag'
import { SiteIcon } from './SiteIcon'
import styles from './Sources.module.css'

const maxShown = 5

/** The web pages under a step of a finished task. */
export function SourceTags({ sources }: { sources: readonly SourceTag[] }) {
  const others = sources.length - maxShown
  return (
    <div className={styles.row}>
      {sources.slice(0, maxShown).map(({ name, favicon }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: one page may be named twice
        <span key={index} className={styles.tag}>
          <SiteIcon url={favicon} radius={4} />
          {name}
        </span>
      ))}
      {others > 0 && <span className={styles.tag}>··· +{others}</span>}
    </div>
  )
}
