/*
 * Describes a group role and gets it from one of two sources: `fromJson` reads it field by field
 * from a response, where a field may stay undefined, while `defaults` builds complete roles
 * without any request.
 */
import { JsonFields } from '../json/JsonFields'

/** A role that members of a group can have. */
export interface RoleInfoBean {
  role_id?: string
  role_name?: string
  /**
   * `string & {}` admits codes that aren't listed here, yet keeps the editor's suggestions for the
   * three that are.
   */
  role_code?: 'group_owner' | 'group_editor' | 'group_viewer' | (string & {})
  type?: number
  type_name?: string
  status?: number
  is_deleted?: boolean
}

export const RoleInfoBean = {
  fromJson(json: unknown): RoleInfoBean {
    const fields = new JsonFields(json)
    return {
      role_id: fields.text('role_id'),
      role_name: fields.text('role_name'),
      role_code: fields.text('role_code'),
      type: fields.integer('type'),
      type_name: fields.text('type_name'),
      status: fields.integer('status'),
      is_deleted: fields.flag('is_deleted'),
    }
  },

  /** The roles of every group, known before the back end has been asked. */
  defaults(): RoleInfoBean[] {
    const role = (role_id: string, role_name: string, role_code: string): RoleInfoBean => ({
      role_id,
      role_name,
      role_code,
      type: 3,
      type_name: 'group_chat',
      status: 0,
      is_deleted: false,
    })
    // Built anew on each call, so a caller may change its list without affecting others.
    return [
      role('1749889058115-0662c6d7', '群拥有者', 'group_owner'),
      role('1749889100646-6f01c486', '群编辑者', 'group_editor'),
      role('1749889120860-4b88e0c2', '群查看者', 'group_viewer'),
    ]
  },
}
