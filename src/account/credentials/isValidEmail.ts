const emailPattern =
  /^[A-Za-z\d.!#$%&'*+/=?^_`{|}~-]+@[A-Za-z\d](?:[A-Za-z\d-]{0,61}[A-Za-z\d])?(?:\.[A-Za-z\d](?:[A-Za-z\d-]{0,61}[A-Za-z\d])?)*$/

const maxEmailLength = 320

/** Follows the HTML standard: spaces at either end are invalid, a domain without a dot is valid. */
export const isValidEmail = (text: string): boolean =>
  text.length <= maxEmailLength && emailPattern.test(text)
