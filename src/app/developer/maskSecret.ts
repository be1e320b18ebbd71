import { StorageService } from '../../core/StorageService'

/** As much of a credential as tells it from another. */
export const maskSecret = (secret: string): string =>
  secret.length < 16 ? '•'.repeat(secret.length) : `${secret.slice(0, 4)}••••••••${secret.slice(-4)}`

/** A stored value, as it may be shown. */
export const maskIfProtected = (key: string, value: string): string =>
  StorageService.protectedKeys.includes(key) ? maskSecret(value) : value
