/** Latin letters of their own, which people on other keyboards write as these. */
const latinEquivalents: Record<string, string> = { ı: 'i', ł: 'l', ø: 'o', đ: 'd', ß: 'ss', æ: 'ae', œ: 'oe' }

/** Korean letters as they are typed: those that begin a syllable, its vowels, those that end it. */
const [beginnings, vowels, endings] = [
  'ㄱ ㄲ ㄴ ㄷ ㄸ ㄹ ㅁ ㅂ ㅃ ㅅ ㅆ ㅇ ㅈ ㅉ ㅊ ㅋ ㅌ ㅍ ㅎ',
  'ㅏ ㅐ ㅑ ㅒ ㅓ ㅔ ㅕ ㅖ ㅗ ㅗㅏ ㅗㅐ ㅗㅣ ㅛ ㅜ ㅜㅓ ㅜㅔ ㅜㅣ ㅠ ㅡ ㅡㅣ ㅣ',
  ' ㄱ ㄲ ㄱㅅ ㄴ ㄴㅈ ㄴㅎ ㄷ ㄹ ㄹㄱ ㄹㅁ ㄹㅂ ㄹㅅ ㄹㅌ ㄹㅍ ㄹㅎ ㅁ ㅂ ㅂㅅ ㅅ ㅆ ㅇ ㅈ ㅊ ㅋ ㅌ ㅍ ㅎ',
].map((letters) => letters.normalize('NFKD').split(' '))

function decomposeHangul(syllable: string): string {
  const place = syllable.charCodeAt(0) - 0xac00
  return beginnings![Math.floor(place / 588)]! + vowels![Math.floor(place / 28) % 21]! + endings![place % 28]!
}

/**
 * Neither capitals nor the accents of Latin letters make a difference. In other scripts such marks make other letters,
 * が or ก้า, and stay.
 */
export const foldCaseAndAccents = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(/(\p{sc=Latin})\p{M}+/gu, '$1')
    .normalize('NFC')
    .toLowerCase()
    .replace(/[ıłøđßæœ]/g, (letter) => latinEquivalents[letter]!)

/** A name as all searches compare it. Whoever types 김민수 has 기 and 김미 there on the way, and is to find it. */
export const normalizeForSearch = (text: string): string =>
  foldCaseAndAccents(text)
    .replace(/[가-힣]/g, decomposeHangul)
    // On some keyboards, ㄲ comes by way of ㄱ.
    .replace(
      /[\u1101\u1104\u1108\u110a\u110d]/g,
      (double) => String.fromCharCode(double.charCodeAt(0) - 1) + double,
    )
