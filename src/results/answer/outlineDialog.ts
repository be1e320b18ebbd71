import { page } from '../../core/navigator/page'

/** The outline of slides on the whole screen; a tap beside it closes it. */
export const outlineDialog = page<{ data: unknown }>(
  '/JsonPPtLay',
  async () => (await import('./OutlineDialog')).OutlineDialog,
  { kind: 'dialog' },
)
