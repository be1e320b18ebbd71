import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'
import type { PersonaTrait } from './persona/personaTraits'
import type { GroupChatSetLogic } from './settings/GroupChatSetLogic'
import type { ShareController } from './sharing/ShareController'

interface Props {
  logic: GroupChatSetLogic
}

/** What a group's settings lead to. */
export const editGroupNamePage = page<Props>(
  '/GroupNameEditPage',
  async () => (await import('./settings/nameEditPages')).GroupNameEditPage,
)
export const editAliasPage = page<Props>(
  '/GroupEditAliasPage',
  async () => (await import('./settings/nameEditPages')).GroupEditAliasPage,
)
export const manageMemberPage = page<Props>(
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

/** Chooses one side of the assistant's character in a group. */
export const personaSelectPage = page<{ group: GroupChat; trait: PersonaTrait }>(
  '/ZorviPersonSelectListPage',
  async () => (await import('./persona/ZorviPersonSelectListPage')).ZorviPersonSelectListPage,
)

/** All sides of the assistant's character in a group, and the way back to none. */
export const zorviPersonaListPage = page<{ group: GroupChat }>(
  '/ZorviPersonaListPage',
  async () => (await import('./persona/ZorviPersonaListPage')).ZorviPersonaListPage,
)

/** Gives the assistant a name and a picture in a group. */
export const zorviInfoEditPage = page<{ group: GroupChat }>(
  '/ZorviInfoEditPage',
  async () => (await import('./persona/ZorviInfoEditPage')).ZorviInfoEditPage,
)

/** All groups, to send a message to one after the other. */
export const forwardToGroupsPage = page<{ controller: ShareController }>(
  '/ShareForwardPage',
  async () => (await import('./sharing/ShareForwardPage')).ShareForwardPage,
)
