import { safeDecodeUri } from './safeDecodeUri'

/** What the file store calls the file at this address: its path without the first part. */
export const getFileKeyFromImageUrl = (url: string): string =>
  safeDecodeUri(new URL(url, 'https://localhost').pathname.split('/').slice(2).join('/'))
