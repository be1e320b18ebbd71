import { createHash } from 'node:crypto'

/** What is kept of a token or an address: enough to know it again, not enough to use it. */
export const fingerprint = (text: string): string => createHash('sha256').update(text).digest('hex')
