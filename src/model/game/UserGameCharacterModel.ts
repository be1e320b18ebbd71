/*
 * Pairs a user id with an avatar URL, under keys of mixed style.
 */
import { type Decoded, recordOf, strictly, text } from '../../core/json/Codec'

/** The user's avatar in games. */
export const UserGameCharacterModel = strictly(recordOf({ userId: text, avatar_url: text }))
export type UserGameCharacterModel = Decoded<typeof UserGameCharacterModel>
