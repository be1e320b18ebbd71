import { memo, type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react'
import { units } from '../../ui/look/units'
import { useRowWindow } from '../../ui/widgets/lists/useRowWindow'
import styles from './GroupList.module.css'

export const rowHeight = 72

interface Props {
  /** Of the groups, from top to bottom. */
  ids: readonly string[]
  renderRow: (index: number) => ReactNode
}

/** The rows of the list, as many as are seen. A group that gets another place moves there. */
export function GroupList({ ids, renderRow }: Props) {
  const list = useRef<HTMLUListElement>(null)
  const { first, end } = useRowWindow({ list, rowHeight, count: ids.length })
  useMoves(list, ids)
  return (
    <ul ref={list} className={styles.list} style={{ height: units(rowHeight * ids.length) }}>
      {ids.slice(first, end).map((id, offset) => (
        <Place key={id} id={id} index={first + offset} renderRow={renderRow} />
      ))}
    </ul>
  )
}

/** Those that stay while others come into sight are not drawn anew. */
const Place = memo(function Place({
  id,
  index,
  renderRow,
}: { id: string; index: number } & Pick<Props, 'renderRow'>) {
  return (
    <li
      data-id={id}
      className={styles.row}
      style={{ top: units(rowHeight * index), height: units(rowHeight) }}
    >
      {renderRow(index)}
    </li>
  )
})

/** Lets each row start from where it was. */
function useMoves(list: RefObject<HTMLUListElement | null>, ids: readonly string[]): void {
  const before = useRef(ids)
  useLayoutEffect(() => {
    const places = new Map(before.current.map((id, place) => [id, place]))
    before.current = ids
    const rows = [...list.current!.children] as HTMLElement[]
    const moves = rows.map((row) => {
      const place = places.get(row.dataset.id!)
      return place === undefined ? 0 : place - ids.indexOf(row.dataset.id!)
    })
    const farthest = Math.max(...moves.map(Math.abs))
    for (const [index, move] of moves.entries()) {
      if (move === 0) continue
      // The one that jumps over the others lies on top of them.
      const over =
        Math.abs(move) === farthest && farthest > 1 ? { zIndex: 1, background: 'var(--ground)' } : {}
      const from = { ...over, transform: `translateY(${units(rowHeight * move)})` }
      rows[index]!.animate([from, { ...over, transform: 'none' }], { duration: 240, easing: 'ease-out' })
    }
  }, [list, ids])
}
