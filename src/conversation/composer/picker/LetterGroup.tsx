/*
 * Renders one letter's section of the list at its full height from the start, and fills in the
 * rows once it comes near the viewport, so that the scroll positions of later sections hold.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import type { GroupUserBean } from '../../../model/person/GroupUserBean'
import { scaledRowHeight } from '../../../ui/look/scaledLength'
import { whenNearViewport } from '../../../ui/screen/whenNearViewport'
import type { GroupedContactInfo } from './groupContactsByLetter'
import styles from './LetterGroup.module.css'

const headerHeight = 32
const rowHeight = 60

interface Props {
  group: GroupedContactInfo
  /** Renders the rows immediately. Otherwise only their height is reserved until they are close to the viewport. */
  isEager: boolean
  renderRow: (user: GroupUserBean) => ReactNode
}

export function LetterGroup({ group: { letter, contacts }, isEager, renderRow }: Props) {
  const section = useRef<HTMLElement>(null)
  // `isEager` only sets the initial state. If it turns true later, the condition in the markup
  // shows the rows.
  const [isNear, setNear] = useState(isEager)
  useEffect(() => (isNear ? undefined : whenNearViewport(section.current!, () => setNear(true))), [isNear])

  // Before scaling, five contacts need 32 + 5 × 60 = 332.
  const height = `calc(${scaledRowHeight(headerHeight)} + ${scaledRowHeight(rowHeight, contacts.length)})`
  return (
    <section ref={section} className={styles.group} style={{ height }} data-letter={letter}>
      <h3>{letter}</h3>
      {(isNear || isEager) && contacts.map(renderRow)}
    </section>
  )
}
