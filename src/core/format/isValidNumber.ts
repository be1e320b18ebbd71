/** A teen mode passcode has four digits. */
export const isValidNumber = (text: string): boolean => /^[0-9]{4}$/.test(text)
