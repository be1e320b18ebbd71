/** Latin letters that Unicode doesn't decompose, with what people type instead on other keyboards. */
const latinEquivalents: Record<string, string> = { ı: 'i', ł: 'l', ø: 'o', đ: 'd', ß: 'ss', æ: 'ae', œ: 'oe' }

/** Hangul letters as they're typed: initial consonants, vowels and final consonants of a syllable. */
const [initials, vowels, finals] = [
  'ㄱ ㄲ ㄴ ㄷ ㄸ ㄹ ㅁ ㅂ ㅃ ㅅ ㅆ ㅇ ㅈ ㅉ ㅊ ㅋ ㅌ ㅍ ㅎ',
  'ㅏ ㅐ ㅑ ㅒ ㅓ ㅔ ㅕ ㅖ ㅗ ㅗㅏ ㅗㅐ ㅗㅣ ㅛ ㅜ ㅜㅓ ㅜㅔ ㅜㅣ ㅠ ㅡ ㅡㅣ ㅣ',
  ' ㄱ ㄲ ㄱㅅ ㄴ ㄴㅈ ㄴㅎ ㄷ ㄹ ㄹㄱ ㄹㅁ ㄹㅂ ㄹㅅ ㄹㅌ ㄹㅍ ㄹㅎ ㅁ ㅂ ㅂㅅ ㅅ ㅆ ㅇ ㅈ ㅊ ㅋ ㅌ ㅍ ㅎ',
].map((letters) => letters.normalize('NFKD').split(' '))

const firstSyllable = 0xac00
const [vowelCount, finalCount] = [21, 28]

/** Splits a syllable into its letters. Unicode orders the syllables by initial, vowel and final. */
function decomposeHangul(syllable: string): string {
  const index = syllable.charCodeAt(0) - firstSyllable
  const initial = initials![Math.floor(index / (vowelCount * finalCount))]!
  const vowel = vowels![Math.floor(index / finalCount) % vowelCount]!
  return initial + vowel + finals![index % finalCount]!
}

/**
 * Converts to lower case and removes the accents of Latin letters. In other scripts, marks make different letters, such
 * as が or ก้า, so they stay.
 */
export const foldCaseAndAccents = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(/(\p{sc=Latin})\p{M}+/gu, '$1')
    .normalize('NFC')
    .toLowerCase()
    .replace(/[ıłøđßæœ]/g, (letter) => latinEquivalents[letter]!)

/**
 * Normalizes names and queries for all searches. Splits Hangul syllables into letters, so that 김민수 is already found
 * while the user is typing 기 or 김미.
 */
export const normalizeForSearch = (text: string): string =>
  foldCaseAndAccents(text)
    .replace(/[가-힣]/g, decomposeHangul)
    // Some keyboards produce ㄲ from ㄱ, so a search for ㄱ must already match.
    .replace(
      /[\u1101\u1104\u1108\u110a\u110d]/g,
      (doubledConsonant) => String.fromCharCode(doubledConsonant.charCodeAt(0) - 1) + doubledConsonant,
    )
