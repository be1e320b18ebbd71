import { page } from '../core/navigator/page'

/** "enable" offers teen mode, "disable" says that it stands in the way of what the user wanted to open. */
export type TeenModeStatus = 'enable' | 'disable'

export const teenModeDialog = page<{ status: TeenModeStatus }>(
  '/TeenModeDialog',
  async () => (await import('./teenMode/TeenModeDialog')).TeenModeDialog,
  { kind: 'dialog', isAnimated: false },
)

/** Says what teen mode does, and leads to its passcode. */
export const teenModePage = page<{ isTurningOn: boolean }>(
  '/TeenModePage',
  async () => (await import('./teenMode/TeenModePage')).TeenModePage,
)

export const teenModeSetPasswordPage = page<{ isTurningOn: boolean }>(
  '/TeenModeSetPasswordPage',
  async () => (await import('./teenMode/PasscodePage')).PasscodePage,
)
