/*
 * Declares the routes that open from a group's settings, each pairing a path with a loader that
 * imports its component on first use. All take the same `logic`, so a page works on the group
 * state its opener passes in.
 */
import { page } from '../../core/navigator/page'
import type { GroupChatSetLogic } from './GroupChatSetLogic'

interface Props {
  logic: GroupChatSetLogic
}

/** What a group's settings lead to. */
export const editNamePage = page<Props>(
  '/GroupNameEditPage',
  async () => (await import('./names')).GroupNameEditPage,
)
export const editAliasPage = page<Props>(
  '/GroupEditAliasPage',
  async () => (await import('./names')).GroupEditAliasPage,
)
export const manageMemberPage = page<Props>(
  '/ManageMemberPage',
  async () => (await import('./ManageMemberPage')).ManageMemberPage,
)
export const groupFilesPage = page<Props>(
  '/GroupChatFilePage',
  async () => (await import('../files/GroupChatFilePage')).GroupChatFilePage,
)
export const shareGroupPage = page<Props>(
  '/ShareGroupPage',
  async () => (await import('../sharing/ShareGroupPage')).ShareGroupPage,
)
