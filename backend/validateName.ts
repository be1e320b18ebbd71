import { HttpError } from './HttpError'

/** Excludes spaces, accents without a letter, and characters without a shape, such as the Hangul filler. */
export const visibleCharacter = /(?![\p{Default_Ignorable_Code_Point}\u2800\ufffc])[\p{L}\p{N}\p{P}\p{S}]/u

/**
 * Throws if a name looks empty, because messages would seem to come from the previous sender. Returns it without line
 * breaks, which could make a part of it look like a separate notice.
 */
export function validateName(name: string): string {
  if (!visibleCharacter.test(name)) throw new HttpError(400, 'Please enter a name.')
  return name.replace(/[\p{Cc}\p{Zl}\p{Zp}]+/gu, ' ')
}
