import type { SourceTag } from '../../model/answer/SourceTag'
import { SiteIcon } from './SiteIcon'
import styles from './Sources.module.css'

const maxVisible = 5

/** The sources of a step in a finished task. */
export function SourceTags({ sources }: { sources: readonly SourceTag[] }) {
  const hiddenCount = sources.length - maxVisible
  return (
    <div className={styles.row}>
      {sources.slice(0, maxVisible).map(({ name, favicon }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same page may appear twice
        <span key={index} className={styles.tag}>
          <SiteIcon url={favicon} radius={4} />
          {name}
        </span>
      ))}
      {hiddenCount > 0 && <span className={styles.tag}>··· +{hiddenCount}</span>}
    </div>
  )
}
