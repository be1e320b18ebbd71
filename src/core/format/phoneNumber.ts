/**
 * The digits by which a phone number is known, without what is only dialled in front of them: "0917 123 4567" at home is
 * "+63 917 123 4567" and "+63 (0)917 123 4567". Empty for what is no number.
 */
export const normalizePhoneNumber = (number = ''): string =>
  /[\p{L}@]/u.test(number) ? '' : number.replace('(0)', '').replace(/\D/g, '').replace(/^0+/, '')

/** In digits. Fewer are the end of many a number. */
const minPhoneDigits = 7

/** Of two that `phoneDigits` has given, one may have its country in front. */
export const isSamePhoneNumber = (one: string, other: string): boolean =>
  Math.min(one.length, other.length) >= minPhoneDigits && (one.endsWith(other) || other.endsWith(one))
