const emailPattern =
  /^[A-Za-z\d.!#$%&'*+/=?^_`{|}~-]+@[A-Za-z\d](?:[A-Za-z\d-]{0,61}[A-Za-z\d])?(?:\.[A-Za-z\d](?:[A-Za-z\d-]{0,61}[A-Za-z\d])?)*$/

const maxEmailLength = 320

/** An address as the HTML standard knows it: a blank at either end is a mistake, a domain without a dot is none. */
export const isValidEmail = (text: string): boolean =>
  text.length <= maxEmailLength && emailPattern.test(text)
