import type { RoleInfoBean } from '../model/group/RoleInfoBean'

/** What the roles of a group's members mean, by the table that the back end hands out. */
export const GroupManageUtils = {
  getRoleCodeById: (roles: readonly RoleInfoBean[], roleId: string | undefined): string =>
    roles.find(({ role_id }) => role_id === roleId)?.role_code ?? '',

  isGroupOwner: (roles: readonly RoleInfoBean[], roleId: string | undefined): boolean =>
    GroupManageUtils.getRoleCodeById(roles, roleId) === 'group_owner',

  /** The role of people who are invited. */
  getDefaultRole: (roles: readonly RoleInfoBean[]): RoleInfoBean | undefined =>
    roles.find(({ role_code }) => role_code === 'group_editor') ?? roles[0],

  /** Fewer characters would find too many people. */
  isValidSearchInput: (text: string): boolean => text.length >= (/^\d+$/.test(text) ? 3 : 2),
}
