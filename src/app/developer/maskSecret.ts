import { StorageService } from '../../core/StorageService'

/** Hides a credential. Long ones keep 4 characters at each end, to tell them apart. */
export const maskSecret = (secret: string): string =>
  secret.length < 16 ? '•'.repeat(secret.length) : `${secret.slice(0, 4)}••••••••${secret.slice(-4)}`

/** Hides a stored value if it's a credential. */
export const maskIfProtected = (key: string, value: string): string =>
  StorageService.protectedKeys.includes(key) ? maskSecret(value) : value
