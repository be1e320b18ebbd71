import { type Codec, text } from '../../core/json/Codec'

/**
 * A group has two ids, and endpoints differ in which one they expect. These types can't be mixed up with each other,
 * but both accept a plain string.
 */
export type ImGroupId = string & { readonly idIn?: 'messaging' }
export type GroupId = string & { readonly idIn?: 'backEnd' }

export const imGroupId = text as Codec<ImGroupId>
export const groupId = text as Codec<GroupId>
