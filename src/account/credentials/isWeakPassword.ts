/** A password has 6 to 16 characters, whichever they are. */
export const isWeakPassword = (password: string): boolean => password.length < 6 || password.length > 16
