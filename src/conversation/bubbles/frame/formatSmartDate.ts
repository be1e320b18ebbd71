import { today } from '../../../core/format/today'

/** Formats a date as briefly as possible: the time alone for today, and the year only for other years. */
export function formatSmartDate(time: number, now = today()): string {
  const date = new Date(time)
  const [year, month, day, hours, minutes] = [
    date.getFullYear(),
    date.getMonth() + 1,
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
  ].map((part) => String(part).padStart(2, '0'))
  const timeOfDay = `${hours}:${minutes}`
  if (date.toDateString() === now.toDateString()) return timeOfDay
  const isThisYear = date.getFullYear() === now.getFullYear()
  return `${isThisYear ? '' : `${year}/`}${month}/${day} ${timeOfDay}`
}
