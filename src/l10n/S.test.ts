/*
 * Checks how preferred locales lead to a UI language, how loaded texts take their arguments, and
 * that Messages.ts equals what the generator makes from the English texts.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { generateMessagesType } from '../../scripts/l10n'
import { preferredLanguage } from './languages'
import { S } from './S'

// In the second case, "fr-FR" only becomes the candidate, and "es", which has no region, then wins
// over it.
test.each([
  [['de-DE', 'fr-FR'], 'fr'],
  [['de-DE', 'fr-FR', 'es'], 'es'],
  [['fr-FR', 'es-ES'], 'fr'],
  [['pt-BR'], 'pt'],
  [['zh-Hant-TW'], 'zh'],
  [['fil-PH'], 'fil'],
  [['in'], 'id'],
  [['he', 'tl', 'no'], 'en'],
  [[], 'en'],
])('for the preferred locales %j, the UI language is %s', (locales, language) => {
  expect(preferredLanguage(locales)).toBe(language)
})

test('returns texts in the current language with their arguments, and falls back to English', async () => {
  await S.load('en')
  expect(S.current.signIn).toBe('Sign In')
  // An argument that looks like a placeholder stays as it is: "Ana" must not replace the {1} in
  // the group name.
  expect(S.current.usernameChangedTheGroupNameToNewName('Ana', 'Hiking {1}')).toContain('Hiking {1}')
  expect(S.current.bySigningInYouAreAgreeingToTheTermsOfServiceAndPrivacyPolicy('A', 'B')).toBe(
    'By signing in, you are agreeing to the\nA and B.',
  )
  await S.load('de')
  expect(S.language).toBe('en')
})

test('Messages.ts is up to date with en.json', () => {
  expect(readFileSync(new URL('./Messages.ts', import.meta.url), 'utf8')).toBe(generateMessagesType())
})
