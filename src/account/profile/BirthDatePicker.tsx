import { useRef } from 'react'
import styles from './MineInfoPage.module.css'

interface Props {
  label: string
  /** "yyyy-MM-dd", as is what was picked. */
  date: string
  onPicked: (date: string) => void
}

const dayOf = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')

/** The phone's own calendar, over the row that shows the date. */
export function BirthDatePicker({ label, date, onPicked }: Props) {
  const picked = useRef(date)
  const today = dayOf(new Date())
  const take = () => {
    const value = picked.current
    if (value && value !== date && value >= '1925-01-01' && value <= today) onPicked(value)
  }
  return (
    <input
      key={date}
      type="date"
      className={styles.date}
      aria-label={label}
      min="1925-01-01"
      max={today}
      defaultValue={/^\d{4}-\d\d-\d\d$/.test(date) ? date : today}
      onClick={({ currentTarget }) => currentTarget.showPicker?.()}
      onChange={({ currentTarget }) => {
        picked.current = currentTarget.value
      }}
      // While somebody leafs through the calendar the phone tells of each day.
      onBlur={take}
    />
  )
}
