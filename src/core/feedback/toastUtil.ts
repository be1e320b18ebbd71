import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { type SnackCard, type SnackPosition, snackBar } from './SnackBar'
import { ThrottleUtils } from './ThrottleUtils'

/** The same text is not shown again while its card is there or waits. */
function show(card: Omit<SnackCard, 'onClosed'>) {
  const { text, duration } = card
  const onClosed = () => ThrottleUtils.reset(text)
  ThrottleUtils.throttle(() => snackBar.show({ ...card, onClosed }), text, duration + 1000)
}

export function showFailToast(text: string, { snackPosition = 'bottom' as SnackPosition } = {}): void {
  // A text put together from an absent value helps nobody.
  if (text.includes('null')) return
  show({ text, kind: 'fail', duration: 3000, position: snackPosition })
}

/** What it tells may have happened while nobody was looking: it waits until somebody does. */
export function showInfoToast(
  text: string,
  colors: { backgroundColor?: string; textColor?: string } = {},
): void {
  appLifecycle.whenSeen(() => show({ text, kind: 'info', duration: 3000, position: 'bottom', ...colors }))
}

export function showSuccessToast(
  text: string,
  { duration = 2000, snackPosition = 'bottom' as SnackPosition } = {},
): void {
  show({ text, kind: 'success', duration, position: snackPosition })
}

export function showCopiedSuccessToast(text: string): void {
  show({ text, kind: 'copied', duration: 3000, position: 'bottom' })
}
