import type { RoleInfoBean } from '../model/group/RoleInfoBean'

/** Looks up the roles of group members in the list from the back end. */
export const GroupManageUtils = {
  getRoleCodeById: (roles: readonly RoleInfoBean[], roleId: string | undefined): string =>
    roles.find(({ role_id }) => role_id === roleId)?.role_code ?? '',

  isGroupOwner: (roles: readonly RoleInfoBean[], roleId: string | undefined): boolean =>
    GroupManageUtils.getRoleCodeById(roles, roleId) === 'group_owner',

  /** The role of invited members. */
  getDefaultRole: (roles: readonly RoleInfoBean[]): RoleInfoBean | undefined =>
    roles.find(({ role_code }) => role_code === 'group_editor') ?? roles[0],

  /** True if the text is long enough to search for users. Fewer characters would match too many. */
  isValidSearchInput: (text: string): boolean => text.length >= (/^\d+$/.test(text) ? 3 : 2),
}
