/*
 * Checks `getIconPath` for each trait type: zodiac signs must match in exact case, the other
 * traits in any case, and unknown or empty values give undefined.
 */
import { expect, test } from 'vitest'
import { PersonaIconUtils } from './PersonaIconUtils'

test.each([
  ['mbti', 'intj', 'intj'],
  ['mbti', 'INTX', undefined],
  ['zodiac', 'Aries', 'aries'],
  ['zodiac', 'aries', undefined],
  ['zodiac', 'constructor', undefined],
  ['gender', 'MALE', 'male'],
  ['gender', 'Non-binary', undefined],
  ['gender', '', undefined],
] as const)('icon for %s "%s" → %s', (type, value, name) => {
  expect(PersonaIconUtils.getIconPath(type, value)).toBe(name)
})
