import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'
import type { PersonaSide } from './persona/personaSides'
import type { GroupChatSetLogic } from './settings/GroupChatSetLogic'
import type { ShareController } from './sharing/ShareController'

interface Props {
  logic: GroupChatSetLogic
}

/** What a group's settings lead to. */
export const editNamePage = page<Props>(
  '/GroupNameEditPage',
  async () => (await import('./settings/names')).GroupNameEditPage,
)
export const editAliasPage = page<Props>(
  '/GroupEditAliasPage',
  async () => (await import('./settings/names')).GroupEditAliasPage,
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
export const personaChoicePage = page<{ group: GroupChat; side: PersonaSide }>(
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
export const shareForwardPage = page<{ controller: ShareController }>(
  '/ShareForwardPage',
  async () => (await import('./sharing/ShareForwardPage')).ShareForwardPage,
)
