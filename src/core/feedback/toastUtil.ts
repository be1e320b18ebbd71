import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { type SnackPosition, snackBar } from './SnackBar'

/** What it tells may have happened while nobody was looking: it waits until somebody does, as `showInfoToast`. */
export function showFailToast(text: string, { snackPosition = 'bottom' as SnackPosition } = {}): void {
  // A text put together from an absent value helps nobody.
  if (text.includes('null')) return
  appLifecycle.whenVisible(() =>
    snackBar.show({ text, kind: 'fail', duration: 3000, position: snackPosition }),
  )
}

/** It waits for somebody who looks, too. */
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
