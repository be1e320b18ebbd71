/** The messaging service has its own user ids, which end with the account id. */
export const imUserId = (accountId: string) => `zorvi_user_${accountId}`
export const accountIdFromIm = (imUserId: string) => imUserId.replace(/^zorvi_user_/, '')
