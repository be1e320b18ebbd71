import { type ReactNode, type RefObject, useRef } from 'react'
import { scaledLength, scaledRowHeight } from '../../look/scaledLength'
import { CommonErrorWidget } from '../CommonErrorWidget'
import { useVisibleRows } from './useVisibleRows'
import styles from './VirtualList.module.css'

interface Props<Item> {
  items: readonly Item[]
  /** An index as the key reuses rows for other items, which is faster than mounting new ones. */
  getKey: (item: Item, index: number) => string
  /** Height of each row in design units, at the default font size. */
  rowHeight: number
  /** Items per row. */
  columns?: number
  children: (item: Item) => ReactNode
  className?: string
  /** For animating the rows, which have their key as `data-id`. */
  ref?: RefObject<HTMLUListElement | null>
}

/** Virtualized list: only renders the rows near the viewport. Needs a scrollable ancestor. */
export function VirtualList<Item>({
  items,
  getKey,
  rowHeight,
  columns = 1,
  children,
  className = '',
  ref,
}: Props<Item>) {
  const defaultRef = useRef<HTMLUListElement>(null)
  const list = ref ?? defaultRef
  const count = Math.ceil(items.length / columns)
  const { first, end } = useVisibleRows({ list, rowHeight, count })
  // Rows of a grid keep their aspect ratio. Other rows also grow with the font size.
  const heightOf = (rows: number) =>
    columns === 1 ? scaledRowHeight(rowHeight, rows) : scaledLength(rowHeight * rows)
  return (
    <ul ref={list} className={`${styles.list} ${className}`} style={{ height: heightOf(count) }}>
      {items.slice(first * columns, end * columns).map((item, offset) => {
        const row = first + Math.floor(offset / columns)
        const style = {
          top: heightOf(row),
          left: `${((offset % columns) * 100) / columns}%`,
          width: `${100 / columns}%`,
          height: heightOf(1),
        }
        const key = getKey(item, first * columns + offset)
        return (
          <li key={key} data-id={key} style={style}>
            <CommonErrorWidget resetKey={item}>{children(item)}</CommonErrorWidget>
          </li>
        )
      })}
    </ul>
  )
}
