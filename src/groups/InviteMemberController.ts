import { ApiProvider } from '../core/ApiProvider'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'

export class InviteMemberController {
  /** Learns which roles the members of a group can have. */
  async groupChat_roles(): Promise<void> {
    const { status, body } = await locator.find(ApiProvider).get('/api/cooperation/roles')
    if (status === 200) locator.find(StorageService).setRoleData(JSON.stringify(body?.group_chat))
  }

  /** The assistant speaks of times as they are where the user is. */
  async set_time_zone(): Promise<void> {
    const api = locator.find(ApiProvider)
    await api.post('/api/set_timezone', { timezone: api.getTimezone() })
  }
}

session.owns(InviteMemberController)
