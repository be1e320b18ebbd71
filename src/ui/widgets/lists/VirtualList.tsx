import { type ReactNode, type RefObject, useRef } from 'react'
import { scaledLength, scaledRowHeight } from '../../look/scaledLength'
import { CommonErrorWidget } from '../CommonErrorWidget'
import { useVisibleRows } from './useVisibleRows'
import styles from './VirtualList.module.css'

interface Props<Item> {
  items: readonly Item[]
  /** With its place, a row that stays where it is can go over to another item, which is quicker than a new row. */
  getKey: (item: Item, place: number) => string
  /** All rows are equally high; in design units, with type of the usual size. */
  rowHeight: number
  /** Items beside each other. */
  columns?: number
  children: (item: Item) => ReactNode
  className?: string
  /** For who moves the rows: each has its key as `data-id`. */
  ref?: RefObject<HTMLUListElement | null>
}

/** A list that costs the same however long it is: only what is in sight is drawn. Place it in what scrolls. */
export function VirtualList<Item>({
  items,
  getKey,
  rowHeight,
  columns = 1,
  children,
  className = '',
  ref,
}: Props<Item>) {
  const own = useRef<HTMLUListElement>(null)
  const list = ref ?? own
  const count = Math.ceil(items.length / columns)
  const { first, end } = useVisibleRows({ list, rowHeight, count })
  // What stands beside each other is as high as its width has it.
  const heightOf = (rows: number) =>
    columns === 1 ? scaledRowHeight(rowHeight, rows) : scaledLength(rowHeight * rows)
  return (
    <ul ref={list} className={`${styles.list} ${className}`} style={{ height: heightOf(count) }}>
      {items.slice(first * columns, end * columns).map((item, offset) => {
        const row = first + Math.floor(offset / columns)
        const place = {
          top: heightOf(row),
          left: `${((offset % columns) * 100) / columns}%`,
          width: `${100 / columns}%`,
          height: heightOf(1),
        }
        const key = getKey(item, first * columns + offset)
        return (
          <li key={key} data-id={key} style={place}>
            <CommonErrorWidget resetKey={item}>{children(item)}</CommonErrorWidget>
          </li>
        )
      })}
    </ul>
  )
}
