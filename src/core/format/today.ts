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

/** The current date and time. MobX observers re-render when a new day begins or the time zone changes. */
export function today(): Date {
  dateAtom.reportObserved()
  return new Date()
}

function watchDate(): () => void {
  let lastSeen = dateAndZone()
  const checkDate = () => {
    const now = dateAndZone()
    if (now !== lastSeen) dateAtom.reportChanged()
    lastSeen = now
  }
  // Browsers have no event for a new time zone, which phones only detect some time after landing.
  const timer = setInterval(checkDate, 60_000)
  // The interval doesn't run while the phone sleeps.
  const stopObserving = appLifecycle.observe(checkDate)
  return () => {
    clearInterval(timer)
    stopObserving()
  }
}

function dateAndZone(): string {
  const now = new Date()
  return `${now.toDateString()} ${now.getTimezoneOffset()}`
}
