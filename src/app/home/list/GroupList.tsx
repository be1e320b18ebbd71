import { type RefObject, useLayoutEffect, useRef } from 'react'
import type { AgoraLogic } from '../../../im/AgoraLogic'
import type { GroupChat } from '../../../model/group/GroupChat'
import { scaledRowHeight } from '../../../ui/look/scaledLength'
import { VirtualList } from '../../../ui/widgets/lists/VirtualList'
import styles from './GroupList.module.css'
import { GroupRow } from './GroupRow'

const rowHeight = 72
/** How long it takes users to notice that another row has moved under their finger, in ms. */
const misTapWindowMs = 400

interface Props {
  agora: AgoraLogic
  /** From top to bottom. */
  groups: readonly GroupChat[]
}

/** The rows of the list. Animates groups that change their position. */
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

/** FLIP animation: each row moves from its old position to the new one. */
function useReorderAnimation(list: RefObject<HTMLUListElement | null>, ids: readonly string[]): void {
  const previousIds = useRef(ids)
  useLayoutEffect(() => {
    const oldIds = previousIds.current
    const oldIndexes = new Map(oldIds.map((id, index) => [id, index]))
    previousIds.current = ids
    const rows = [...list.current!.children] as HTMLElement[]
    for (const row of rows) {
      const idAtSamePosition = oldIds[ids.indexOf(row.dataset.id!)]
      if (idAtSamePosition && idAtSamePosition !== row.dataset.id) ignoreTapsBriefly(row)
    }
    /** From the new position of each row to its old one, in rows. */
    const offsets = rows.map((row) => {
      const oldIndex = oldIndexes.get(row.dataset.id!)
      return oldIndex === undefined ? 0 : oldIndex - ids.indexOf(row.dataset.id!)
    })
    const maxDistance = Math.max(...offsets.map(Math.abs))
    for (const [index, offset] of offsets.entries()) {
      if (offset === 0) continue
      const movesAcrossOthers = Math.abs(offset) === maxDistance && maxDistance > 1
      const onTop = movesAcrossOthers ? { zIndex: 1, background: 'var(--ground)' } : {}
      const start = { ...onTop, transform: `translateY(${scaledRowHeight(rowHeight, offset)})` }
      rows[index]!.animate([start, { ...onTop, transform: 'none' }], { duration: 240, easing: 'ease-out' })
    }
  }, [list, ids])
}

/**
 * Ignores taps meant for the row that was here before. Clicks by screen readers, which have no `detail`, still count.
 */
function ignoreTapsBriefly(row: HTMLElement): void {
  const end = performance.now() + misTapWindowMs
  const ignoreTap = (event: MouseEvent) => {
    const isTap = event.detail > 0
    if (isTap && event.timeStamp < end) event.stopPropagation()
  }
  // On a busy phone, the click event can arrive much later than the tap.
  row.addEventListener('click', ignoreTap, {
    capture: true,
    signal: AbortSignal.timeout(10 * misTapWindowMs),
  })
}
