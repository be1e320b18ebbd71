import { type ReactNode, useRef } from 'react'
import { units } from '../../look/units'
import { CommonErrorWidget } from '../CommonErrorWidget'
import styles from './LongList.module.css'
import { useRowWindow } from './useRowWindow'

interface Props<Item> {
  items: readonly Item[]
  /** With its place, a row that stays where it is can go over to another item, which is quicker than a new row. */
  keyOf: (item: Item, place: number) => string
  /** All rows are equally high; in design units. */
  rowHeight: number
  /** Items beside each other. */
  columns?: number
  children: (item: Item) => ReactNode
  className?: string
}

/** A list that costs the same however long it is: only what is in sight is drawn. Place it in what scrolls. */
export function LongList<Item>({
  items,
  keyOf,
  rowHeight,
  columns = 1,
  children,
  className = '',
}: Props<Item>) {
  const list = useRef<HTMLUListElement>(null)
  const count = Math.ceil(items.length / columns)
  const { first, end } = useRowWindow({ list, rowHeight, count })
  return (
    <ul ref={list} className={`${styles.list} ${className}`} style={{ height: units(rowHeight * count) }}>
      {items.slice(first * columns, end * columns).map((item, offset) => {
        const row = first + Math.floor(offset / columns)
        const place = {
          top: units(rowHeight * row),
          left: `${((offset % columns) * 100) / columns}%`,
          width: `${100 / columns}%`,
          height: units(rowHeight),
        }
        return (
          <li key={keyOf(item, first * columns + offset)} style={place}>
            <CommonErrorWidget content={item}>{children(item)}</CommonErrorWidget>
          </li>
        )
      })}
    </ul>
  )
}
