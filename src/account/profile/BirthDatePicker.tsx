import { useRef } from 'react'
import { isIOS } from '../../platform/device/isIOS'
import styles from './MineInfoPage.module.css'

interface Props {
  label: string
  /** "yyyy-MM-dd", as in `onSelect`. */
  date: string
  onSelect: (date: string) => void
}

/** On desktops, date pickers fire a `change` event for every day that the user steps through. */
const changeDebounceMs = 400

const toIsoDate = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')

/** The browser's date picker, as an invisible layer above the row that shows the date. */
export function BirthDatePicker({ label, date, onSelect }: Props) {
  const debounceTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Without a valid date, the field stays empty and the picker opens on today.
  const initialDate = /^\d{4}-\d\d-\d\d$/.test(date) ? date : ''
  return (
    <input
      type="date"
      className={styles.date}
      aria-label={label}
      min="1925-01-01"
      max={toIsoDate(new Date())}
      defaultValue={initialDate}
      onClick={({ currentTarget }) => {
        // The field may still contain a date that the back end has rejected.
        currentTarget.value = initialDate
        currentTarget.showPicker?.()
      }}
      onChange={({ currentTarget: { value, max, validity } }) => {
        clearTimeout(debounceTimer.current)
        const isToday = value === max
        // iOS fills in today as soon as the picker of an empty field opens.
        if (!initialDate && isToday && isIOS()) return
        const isNewDate = value !== '' && value !== date && validity.valid
        if (isNewDate) debounceTimer.current = setTimeout(onSelect, changeDebounceMs, value)
      }}
    />
  )
}
