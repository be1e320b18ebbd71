import { type Codec, type Decoded, flag, integer, recordOf, strictly, text } from '../../core/json/Codec'

/** A role that members of a group can have. */
export const RoleInfoBean = strictly(
  recordOf({
    role_id: text,
    role_name: text,
    role_code: text as Codec<'group_owner' | 'group_editor' | 'group_viewer' | (string & {})>,
    type: integer,
    type_name: text,
    status: integer,
    is_deleted: flag,
  }),
)
export type RoleInfoBean = Decoded<typeof RoleInfoBean>

const createRole = (role_id: string, role_name: string, role_code: string): RoleInfoBean => ({
  role_id,
  role_name,
  role_code,
  type: 3,
  type_name: 'group_chat',
  status: 0,
  is_deleted: false,
})

/** Used until the roles have been loaded from the back end. */
export const defaultMemberRoles: readonly RoleInfoBean[] = [
  createRole('1749889058115-0662c6d7', '群拥有者', 'group_owner'),
  createRole('1749889100646-6f01c486', '群编辑者', 'group_editor'),
  createRole('1749889120860-4b88e0c2', '群查看者', 'group_viewer'),
]
