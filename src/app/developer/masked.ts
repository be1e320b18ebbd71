import { StorageService } from '../../core/StorageService'

/** As much of a credential as tells it from another. */
export const masked = (secret: string): string =>
  secret.length < 16 ? '•'.repeat(secret.length) : `${secret.slice(0, 4)}••••••••${secret.slice(-4)}`

/** A stored value, as it may be shown. */
export const shownValue = (key: string, value: string): string =>
  StorageService.protectedKeys.includes(key) ? masked(value) : value
