import { currentUserId } from '../../core/currentUserId'
import { type Decoded, integer, parseJson, recordOf, required } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { imGroupId } from '../../model/group/ids'

const UnsentReaction = recordOf({
  imGroupId: required(imGroupId),
  /** The face that the user wants; missing where there is to be none, as in the next one. */
  target: integer,
  /** What the back end has, as far as the phone knows. */
  held: integer,
})
export type UnsentReaction = Decoded<typeof UnsentReaction>

const prefix = () => `unsent-reaction-${currentUserId()}-`
const storage = () => locator.find(StorageService).storage

/** What the back end hasn't got yet of the user's reactions, by message. It outlives the app. */
export const unsentReactions = {
  save(imMessageId: string, reaction: UnsentReaction): void {
    storage().set(prefix() + imMessageId, JSON.stringify(UnsentReaction.write!(reaction)))
  },

  remove(imMessageId: string): void {
    storage().remove(prefix() + imMessageId)
  },

  all(): [imMessageId: string, reaction: UnsentReaction][] {
    const start = prefix()
    const keys = storage()
      .keys()
      .filter((key) => key.startsWith(start))
    return keys.flatMap((key) => {
      const reaction = UnsentReaction.read(parseJson(storage().getString(key)))
      return reaction ? [[key.slice(start.length), reaction]] : []
    })
  },
}
