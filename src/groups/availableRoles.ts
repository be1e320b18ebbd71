import { listOf, strictly } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { defaultMemberRoles, RoleInfoBean } from '../model/group/RoleInfoBean'

const storageKey = 'roleData'

/** The roles that group members can have, cached from the back end. */
export const availableRoles = {
  setRoleData: (json: string): void => locator.find(StorageService).storage.set(storageKey, json),

  getRoleInfoData: (): readonly RoleInfoBean[] =>
    locator.find(StorageService).readRecord(storageKey, strictly(listOf(RoleInfoBean))) ?? defaultMemberRoles,
}
