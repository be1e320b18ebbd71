import { createAtom } from 'mobx'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

let stop = () => {}
const date = createAtom(
  'date',
  () => {
    stop = watchMidnight()
  },
  () => stop(),
)

/** The time it is. An observer that draws with it is drawn anew when the next day begins. */
export function today(): Date {
  date.reportObserved()
  return new Date()
}

function watchMidnight(): () => void {
  let timer: ReturnType<typeof setTimeout>
  let shown = ''
  const look = () => {
    const now = new Date()
    clearTimeout(timer)
    timer = setTimeout(look, new Date(now).setHours(24, 0, 0, 0) - now.getTime())
    if (shown && shown !== now.toDateString()) date.reportChanged()
    shown = now.toDateString()
  }
  look()
  // A phone that sleeps lets no time pass.
  const stopObserving = appLifecycle.observe(look)
  return () => {
    clearTimeout(timer)
    stopObserving()
  }
}
