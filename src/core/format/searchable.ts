/** Latin letters of their own, which people on other keyboards write as these. */
const plain: Record<string, string> = { ı: 'i', ł: 'l', ø: 'o', đ: 'd', ß: 'ss', æ: 'ae', œ: 'oe' }

/**
 * A name as all searches compare it: neither capitals nor the accents of Latin letters make a difference. In other
 * scripts such marks make other letters, が or ก้า, and stay.
 */
export const searchable = (text: string): string =>
  text
    .normalize('NFKD')
    .replace(/(\p{sc=Latin})\p{M}+/gu, '$1')
    .normalize('NFC')
    .toLowerCase()
    .replace(/[ıłøđßæœ]/g, (letter) => plain[letter]!)
