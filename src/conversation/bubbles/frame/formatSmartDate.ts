import { today } from '../../../core/format/today'

/** Only as much of the date as it takes: the time alone for today, the year for other years. */
export function formatSmartDate(time: number, now = today()): string {
  const date = new Date(time)
  const [year, month, day, hours, minutes] = [
    date.getFullYear(),
    date.getMonth() + 1,
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
  ].map((part) => String(part).padStart(2, '0'))
  const clock = `${hours}:${minutes}`
  if (date.toDateString() === now.toDateString()) return clock
  const isThisYear = date.getFullYear() === now.getFullYear()
  return `${isThisYear ? '' : `${year}/`}${month}/${day} ${clock}`
}
