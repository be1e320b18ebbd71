import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'
import type { PersonaTrait } from './persona/personaTraits'
import type { GroupChatSetLogic } from './settings/GroupChatSetLogic'
import type { ShareController } from './sharing/ShareController'

interface Props {
  logic: GroupChatSetLogic
}

// — Opened from the group settings

export const editGroupNamePage = page<Props>(
  '/GroupNameEditPage',
  async () => (await import('./settings/nameEditPages')).GroupNameEditPage,
)
export const editOwnAliasPage = page<Props>(
  '/GroupEditAliasPage',
  async () => (await import('./settings/nameEditPages')).GroupEditAliasPage,
)
export const removeMembersPage = page<Props>(
  '/ManageMemberPage',
  async () => (await import('./settings/ManageMemberPage')).ManageMemberPage,
)
export const groupFilesPage = page<Props>(
  '/GroupChatFilePage',
  async () => (await import('./files/GroupChatFilePage')).GroupChatFilePage,
)
export const shareGroupPage = page<Props>(
  '/ShareGroupPage',
  async () => (await import('./sharing/ShareGroupPage')).ShareGroupPage,
)

/** Sets one trait of the assistant's persona in a group. */
export const personaTraitPage = page<{ group: GroupChat; trait: PersonaTrait }>(
  '/ZorviPersonSelectListPage',
  async () => (await import('./persona/ZorviPersonSelectListPage')).ZorviPersonSelectListPage,
)

/** Lists all traits of the assistant's persona in a group and lets the user reset them. */
export const assistantPersonaPage = page<{ group: GroupChat }>(
  '/ZorviPersonaListPage',
  async () => (await import('./persona/ZorviPersonaListPage')).ZorviPersonaListPage,
)

/** Changes the assistant's name and avatar in a group. */
export const assistantProfilePage = page<{ group: GroupChat }>(
  '/ZorviInfoEditPage',
  async () => (await import('./persona/ZorviInfoEditPage')).ZorviInfoEditPage,
)

// — Opened from the share sheet

/** Lists all groups, each with a button to send the message there. */
export const forwardToGroupsPage = page<{ controller: ShareController }>(
  '/ShareForwardPage',
  async () => (await import('./sharing/ShareForwardPage')).ShareForwardPage,
)
