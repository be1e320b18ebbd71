import { createHash } from 'node:crypto'

/** One-way hash of a token or email address, for recognizing it later without storing it. */
export const sha256Hex = (text: string): string => createHash('sha256').update(text).digest('hex')
