/*
 * Shows one exhibit at a time under a row of tabs, and keeps its title in the address, so that a
 * reload returns to it. Titles serve as React keys and as the hash, so they must be unique.
 */
import { useState } from 'react'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { TapHigh } from '../../ui/widgets/TapHigh'
import type { Exhibit } from './Exhibit'
import styles from './KitPage.module.css'

const exhibits = Object.values(
  import.meta.glob<Exhibit>('./exhibits/*.tsx', { eager: true, import: 'exhibit' }),
)
/**
 * Turns "#App%20bar" into "App bar". Without a hash nothing matches, and the page starts with the
 * first exhibit.
 */
const exhibitFromHash = () =>
  exhibits.find(({ title }) => title === decodeURIComponent(location.hash.slice(1)))

export function KitPage() {
  const [exhibit, setExhibit] = useState(exhibitFromHash() ?? exhibits[0]!)
  const openExhibit = (next: Exhibit) => {
    setExhibit(next)
    // Replaces the history entry, so that switching tabs doesn't fill the back stack.
    history.replaceState(history.state, '', `#${next.title}`)
  }
  return (
    <div className={styles.page}>
      <ComAppBar title={exhibit.title} showLeading={false} />
      <nav className={styles.tabs}>
        {exhibits.map((other) => (
          <TapHigh key={other.title} aria-current={other === exhibit} onTap={() => openExhibit(other)}>
            {other.title}
          </TapHigh>
        ))}
      </nav>
      <div key={exhibit.title} className={styles.content}>
        {exhibit.render()}
      </div>
    </div>
  )
}
