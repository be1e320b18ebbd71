import { useRef } from 'react'
import { isIOS } from '../../platform/device/isIOS'
import styles from './MineInfoPage.module.css'

interface Props {
  label: string
  /** "yyyy-MM-dd", as is what was picked. */
  date: string
  onSelect: (date: string) => void
}

/** While somebody leafs through the calendar of a computer, it tells of each day on the way. */
const changeDebounceMs = 400

const toIsoDate = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')

/** The phone's own calendar, over the row that shows the date. */
export function BirthDatePicker({ label, date, onSelect }: Props) {
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined)
  // An empty one opens on today, and names no day before.
  const initial = /^\d{4}-\d\d-\d\d$/.test(date) ? date : ''
  return (
    <input
      type="date"
      className={styles.date}
      aria-label={label}
      min="1925-01-01"
      max={toIsoDate(new Date())}
      defaultValue={initial}
      onClick={({ currentTarget }) => {
        // It may still hold a day that the back end has refused.
        currentTarget.value = initial
        currentTarget.showPicker?.()
      }}
      onChange={({ currentTarget: { value, max, validity } }) => {
        clearTimeout(waiting.current)
        // An iPhone that opens an empty one fills in today by itself.
        if (!initial && value === max && isIOS()) return
        if (value && value !== date && validity.valid)
          waiting.current = setTimeout(onSelect, changeDebounceMs, value)
      }}
    />
  )
}
