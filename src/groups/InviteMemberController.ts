import { ApiProvider } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { getGroupRoles } from '../model/group/groupEndpoints'
import { setTimezone } from '../model/person/ownEndpoints'
import { availableRoles } from './availableRoles'

export class InviteMemberController {
  /** Loads the roles that group members can have. */
  async groupChat_roles(): Promise<void> {
    const { data } = await ask(getGroupRoles, {})
    if (data?.group_chat) availableRoles.setRoleData(JSON.stringify(data.group_chat))
  }

  /** Reports the user's time zone to the back end, because the assistant mentions times. */
  async set_time_zone(): Promise<void> {
    await ask(setTimezone, { timezone: locator.find(ApiProvider).getTimezone() })
  }
}

sessionLifecycle.removeOnSignOut(InviteMemberController)
