import { HttpError } from './HttpError'

/** Excludes spaces and characters without a shape, such as the zero-width space and the Hangul filler. */
export const visibleCharacter = /[^\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800]/u

/**
 * Throws if a name looks empty, because messages would seem to come from the previous sender. Returns it without line
 * breaks, which could make a part of it look like a separate notice.
 */
export function validateName(name: string): string {
  if (!visibleCharacter.test(name)) throw new HttpError(400, 'Please enter a name.')
  return name.replace(/[\p{Cc}\p{Zl}\p{Zp}]+/gu, ' ')
}
