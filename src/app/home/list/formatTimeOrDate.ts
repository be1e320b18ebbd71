/*
 * Picks the format by local calendar day, from the most recent to the oldest, so on January 1 the
 * day before is "yesterday" rather than a date with last year's number.
 */
import { today } from '../../../core/format/today'
import { S } from '../../../l10n/S'

/** "09:05", "yesterday", "03/31" or, for earlier years, "2029/12/31". Empty if there is no valid time. */
export function formatTimeOrDate(time: number | string | undefined): string {
  // A missing, empty or zero time becomes an invalid date, not 1970.
  const date = new Date(time || Number.NaN)
  if (Number.isNaN(date.getTime())) return ''
  const now = today()
  // Day 0 rolls back to the previous month's last day.
  const daysAgo = (days: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate() - days)
  const isOn = (day: Date) => date.toDateString() === day.toDateString()
  if (isOn(now)) return `${padTwoDigits(date.getHours())}:${padTwoDigits(date.getMinutes())}`
  if (isOn(daysAgo(1))) return S.current.yesterday
  const day = `${padTwoDigits(date.getMonth() + 1)}/${padTwoDigits(date.getDate())}`
  return date.getFullYear() === now.getFullYear() ? day : `${date.getFullYear()}/${day}`
}

const padTwoDigits = (value: number) => String(value).padStart(2, '0')
