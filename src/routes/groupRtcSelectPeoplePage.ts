import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'

/** Lets the user pick the members to call. */
export const groupRtcSelectPeoplePage = page<{ group: GroupChat }>(
  '/GroupRtcSelectPeoplePage',
  async () => (await import('../calls/pick/GroupRtcSelectPeoplePage')).GroupRtcSelectPeoplePage,
)
