import { type RefObject, useLayoutEffect, useRef } from 'react'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import type { GroupChat } from '../../../model/group/GroupChat'
import { scaledRowHeight } from '../../../ui/look/scaledLength'
import { VirtualList } from '../../../ui/widgets/lists/VirtualList'
import styles from './GroupList.module.css'
import { GroupRow } from './GroupRow'

const rowHeight = 72
/** In milliseconds, until somebody has seen that the row beneath the finger is another. */
const misTapWindowMs = 400

interface Props {
  agora: AgoraLogic
  /** From top to bottom. */
  groups: readonly GroupChat[]
}

/** The rows of the list. A group that gets another place moves there. */
export function GroupList({ agora, groups }: Props) {
  const list = useRef<HTMLUListElement>(null)
  useReorderAnimation(list, groups.map(groupKey))
  return (
    <VirtualList ref={list} className={styles.list} items={groups} getKey={groupKey} rowHeight={rowHeight}>
      {(group) => <GroupRow agora={agora} group={group} />}
    </VirtualList>
  )
}

const groupKey = ({ imGroupId }: GroupChat) => imGroupId

/** Lets each row start from where it was. */
function useReorderAnimation(list: RefObject<HTMLUListElement | null>, ids: readonly string[]): void {
  const before = useRef(ids)
  useLayoutEffect(() => {
    const last = before.current
    const places = new Map(last.map((id, place) => [id, place]))
    before.current = ids
    const rows = [...list.current!.children] as HTMLElement[]
    for (const row of rows) {
      const stoodThere = last[ids.indexOf(row.dataset.id!)]
      if (stoodThere && stoodThere !== row.dataset.id) ignoreTapsBriefly(row)
    }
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
      const from = { ...over, transform: `translateY(${scaledRowHeight(rowHeight, move)})` }
      rows[index]!.animate([from, { ...over, transform: 'none' }], { duration: 240, easing: 'ease-out' })
    }
  }, [list, ids])
}

/** A finger that taps now has meant the row that stood there. A screen reader knows its row, and taps without `detail`. */
function ignoreTapsBriefly(row: HTMLElement): void {
  const end = performance.now() + misTapWindowMs
  const refuse = (event: MouseEvent) => event.detail > 0 && event.timeStamp < end && event.stopPropagation()
  // A busy phone hears of a tap later.
  row.addEventListener('click', refuse, { capture: true, signal: AbortSignal.timeout(10 * misTapWindowMs) })
}
