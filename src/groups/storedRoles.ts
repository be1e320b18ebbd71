import { listOf, strictly } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { RoleInfoBean, usualRoles } from '../model/group/RoleInfoBean'

const key = 'roleData'

/** The roles that members of a group can have, as the back end last told them. */
export const storedRoles = {
  setRoleData: (json: string): void => locator.find(StorageService).storage.set(key, json),

  getRoleInfoData: (): readonly RoleInfoBean[] =>
    locator.find(StorageService).record(key, strictly(listOf(RoleInfoBean))) ?? usualRoles,
}
