import { createAtom } from 'mobx'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

let stopWatchingDate = () => {}
const dateAtom = createAtom(
  'date',
  () => {
    stopWatchingDate = watchDate()
  },
  () => stopWatchingDate(),
)

/** The time it is. An observer that draws with it is drawn anew when the next day begins, or the time zone changes. */
export function today(): Date {
  dateAtom.reportObserved()
  return new Date()
}

function watchDate(): () => void {
  let shown = dateAndZone()
  const look = () => {
    const now = dateAndZone()
    if (now !== shown) dateAtom.reportChanged()
    shown = now
  }
  // A phone learns its time zone some time after the landing, and pages aren't told.
  const timer = setInterval(look, 60_000)
  // While it sleeps, no time passes.
  const stopObserving = appLifecycle.observe(look)
  return () => {
    clearInterval(timer)
    stopObserving()
  }
}

function dateAndZone(): string {
  const now = new Date()
  return `${now.toDateString()} ${now.getTimezoneOffset()}`
}
