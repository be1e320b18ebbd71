import { JsonFields } from '../json/JsonFields'

/** The picture that stands for the user in games. */
export interface UserGameCharacterModel {
  userId: string | null
  avatar_url: string | null
}

export const UserGameCharacterModel = {
  fromJson(json: unknown): UserGameCharacterModel {
    const fields = new JsonFields(json)
    return { userId: fields.text('userId') ?? null, avatar_url: fields.text('avatar_url') ?? null }
  },
}
