/** All digits of the text, in order. */
export const extractNumbers = (text: string): string => text.replace(/\D/g, '')
