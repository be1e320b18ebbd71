import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { type SnackPosition, snackBar } from './SnackBar'

/** Shows an error message. Waits until the app is visible, because errors can also happen in the background. */
export function showFailToast(text: string, { snackPosition = 'bottom' as SnackPosition } = {}): void {
  // An interpolated null makes a text useless.
  if (text.includes('null')) return
  appLifecycle.whenVisible(() =>
    snackBar.show({ text, kind: 'fail', duration: 3000, position: snackPosition }),
  )
}

/** Shows a notice as soon as the app is visible. */
export function showInfoToast(
  text: string,
  colors: { backgroundColor?: string; textColor?: string } = {},
): void {
  appLifecycle.whenVisible(() =>
    snackBar.show({ text, kind: 'info', duration: 3000, position: 'bottom', ...colors }),
  )
}

export function showSuccessToast(
  text: string,
  { duration = 2000, snackPosition = 'bottom' as SnackPosition } = {},
): void {
  snackBar.show({ text, kind: 'success', duration, position: snackPosition })
}

export function showCopiedSuccessToast(text: string): void {
  snackBar.show({ text, kind: 'copied', duration: 3000, position: 'bottom' })
}
