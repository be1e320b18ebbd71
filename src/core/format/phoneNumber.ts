/**
 * Digits that identify a phone number, without the leading zeros of "0917 123 4567" or the "(0)" of "+63 (0)917 123
 * 4567". Empty if the text isn't a phone number.
 */
export const normalizePhoneNumber = (number = ''): string =>
  /[\p{L}@]/u.test(number) ? '' : number.replace('(0)', '').replace(/\D/g, '').replace(/^0+/, '')

/** Shorter numbers match the end of too many others. */
const minPhoneDigits = 7

/** Compares two results of `normalizePhoneNumber`. One of them may lack the country code. */
export const isSamePhoneNumber = (digits: string, otherDigits: string): boolean =>
  Math.min(digits.length, otherDigits.length) >= minPhoneDigits &&
  (digits.endsWith(otherDigits) || otherDigits.endsWith(digits))
