import { safeDecodeUriComponent } from './safeDecodeUriComponent'

/** The file's key in the file storage: the path of the URL without its first segment, the bucket. */
export const getFileKeyFromImageUrl = (url: string): string =>
  safeDecodeUriComponent(new URL(url, 'https://localhost').pathname.split('/').slice(2).join('/'))
