/** Valid passwords have 6 to 16 characters of any kind. */
export const isWeakPassword = (password: string): boolean => password.length < 6 || password.length > 16
