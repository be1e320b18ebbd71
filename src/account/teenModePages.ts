import { page } from '../core/navigator/page'

/** Says what teen mode does, and leads to its passcode. */
export const teenModePage = page<{ isTurningOn: boolean }>(
  '/TeenModePage',
  async () => (await import('./teenMode/TeenModePage')).TeenModePage,
)

export const teenModeSetPasswordPage = page<{ isTurningOn: boolean }>(
  '/TeenModeSetPasswordPage',
  async () => (await import('./teenMode/PasscodePage')).PasscodePage,
)
