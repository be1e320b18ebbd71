/** All digits of the text, in their order. */
export const extractNumbers = (text: string): string => text.replace(/\D/g, '')
