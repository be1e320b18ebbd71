import { page } from '../core/navigator/page'

/** "enable" offers teen mode, "disable" says that it stands in the way of what the user wanted to open. */
export type TeenModeStatus = 'enable' | 'disable'

export const teenModeDialog = page<{ status: TeenModeStatus }>(
  '/TeenModeDialog',
  async () => (await import('../account/teenMode/TeenModeDialog')).TeenModeDialog,
  { kind: 'dialog' },
)
