/** The messaging service has names of its own for people; they end with the account's id. */
export const imUserId = (accountId: string) => `zorvi_user_${accountId}`
export const accountIdFromIm = (imUserId: string) => imUserId.replace(/^zorvi_user_/, '')
