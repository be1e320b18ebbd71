import { page } from '../core/navigator/page'
import type { ImGroupId } from '../model/group/ids'

/** A group's settings. */
export const groupSetPage = page<{ imGroupId: ImGroupId; groupName: string }>(
  '/GroupSetPage',
  async () => (await import('./settings/GroupSetPage')).GroupSetPage,
)
