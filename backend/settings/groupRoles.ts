const createRole = (role_id: string, role_name: string, role_code: string) => ({
  role_id,
  role_name,
  role_code,
  type: 3,
  type_name: 'group_chat',
  status: 0,
  is_deleted: false,
})

/** Roles of group members. The app has the same ids built in, for the time before it has loaded these. */
export const groupRoles = {
  owner: createRole('1749889058115-0662c6d7', '群拥有者', 'group_owner'),
  editor: createRole('1749889100646-6f01c486', '群编辑者', 'group_editor'),
  viewer: createRole('1749889120860-4b88e0c2', '群查看者', 'group_viewer'),
}
