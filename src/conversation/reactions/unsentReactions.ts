import { currentUserId } from '../../core/currentUserId'
import { type Decoded, integer, parseJson, recordOf, required } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { imGroupId } from '../../model/group/ids'

const UnsentReaction = recordOf({
  imGroupId: required(imGroupId),
  /** Emoji id that the user wants. Missing for no reaction, here and in `held`. */
  target: integer,
  /** Emoji id that the back end has, as far as this device knows. */
  held: integer,
})
export type UnsentReaction = Decoded<typeof UnsentReaction>

const prefix = () => `unsent-reaction-${currentUserId()}-`
const storage = () => locator.find(StorageService).storage

/**
 * The user's reactions that the back end doesn't have yet, by message id. Persisted, so that they survive an app
 * restart.
 */
export const unsentReactions = {
  save(imMessageId: string, reaction: UnsentReaction): void {
    storage().set(prefix() + imMessageId, JSON.stringify(UnsentReaction.write!(reaction)))
  },

  remove(imMessageId: string): void {
    storage().remove(prefix() + imMessageId)
  },

  all(): [imMessageId: string, reaction: UnsentReaction][] {
    const keyPrefix = prefix()
    const keys = storage()
      .keys()
      .filter((key) => key.startsWith(keyPrefix))
    return keys.flatMap((key) => {
      const reaction = UnsentReaction.read(parseJson(storage().getString(key)))
      return reaction ? [[key.slice(keyPrefix.length), reaction]] : []
    })
  },
}
