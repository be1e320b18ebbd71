import { type ReactNode, useEffect, useRef, useState } from 'react'
import type { GroupUserBean } from '../../../model/person/GroupUserBean'
import { rowUnits } from '../../../ui/look/units'
import { whenNear } from '../../../ui/screen/whenNear'
import type { GroupedContactInfo } from './groupContacts'
import styles from './LetterGroup.module.css'

const headerHeight = 32
const rowHeight = 60

interface Props {
  group: GroupedContactInfo
  /** Otherwise the rows of a long list come when they are nearly in sight. Their room is there from the beginning. */
  isDrawnAtOnce: boolean
  rowOf: (user: GroupUserBean) => ReactNode
}

export function LetterGroup({ group: { letter, contacts }, isDrawnAtOnce, rowOf }: Props) {
  const section = useRef<HTMLElement>(null)
  const [isNear, setNear] = useState(isDrawnAtOnce)
  useEffect(() => (isNear ? undefined : whenNear(section.current!, () => setNear(true))), [isNear])

  const height = `calc(${rowUnits(headerHeight)} + ${rowUnits(rowHeight, contacts.length)})`
  return (
    <section ref={section} className={styles.group} style={{ height }} data-letter={letter}>
      <h3>{letter}</h3>
      {(isNear || isDrawnAtOnce) && contacts.map(rowOf)}
    </section>
  )
}
