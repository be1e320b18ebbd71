import { type Codec, text } from '../../core/json/Codec'

/**
 * A group has two ids, and the back end wants now the one, now the other. Both are texts; the types keep them apart,
 * though a text of unknown kind passes for either.
 */
export type ImGroupId = string & { readonly idIn?: 'messaging' }
export type GroupId = string & { readonly idIn?: 'backEnd' }

export const imGroupId = text as Codec<ImGroupId>
export const groupId = text as Codec<GroupId>
