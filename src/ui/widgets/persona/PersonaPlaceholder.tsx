/*
 * Draws an outline on a disc in place of a persona picture, for values that have none. The
 * outlines are keyed by the icon type, so adding a type without an outline fails to compile. They
 * are drawn for a view box of 24 by 24.
 */
import { units } from '../../look/units'
import styles from './PersonaPlaceholder.module.css'
import type { PersonaIconType } from './personaPicture'

/** A star, a thinking head, a person. */
const outlines: Record<PersonaIconType, string> = {
  zodiac: 'm12 4 2.4 5.2 5.6.6-4.2 3.8 1.2 5.6-5-2.9-5 2.9 1.2-5.6L4 9.8l5.6-.6z',
  mbti: 'M9 20v-3.2A6.6 6.6 0 1 1 18.4 11l1.6 3h-2v2.6a1.4 1.4 0 0 1-1.4 1.4H15v2M12 8v5M9.5 10.5h5',
  gender: 'M12 4.5a3.6 3.6 0 1 0 0 7.2 3.6 3.6 0 0 0 0-7.2M5 19.5c.4-3.4 3.2-5 7-5s6.6 1.6 7 5',
}

export function PersonaPlaceholder({ type, size }: { type: PersonaIconType; size: number }) {
  return (
    <span className={styles.disc} style={{ width: units(size), height: units(size) }}>
      <svg viewBox="0 0 24 24" aria-hidden>
        <path d={outlines[type]} />
      </svg>
    </span>
  )
}
