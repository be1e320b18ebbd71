import { decoded } from './decoded'

/** What the file store calls the file at this address: its path without the first part. */
export const getFileKeyFromImageUrl = (url: string): string =>
  decoded(new URL(url, 'https://localhost').pathname.split('/').slice(2).join('/'))
