import { mimeType } from './mimeType'

/** Files come back from the disk without their type, and Safari plays no sound or film without one. The address tells it. */
export function withMediaType(file: File, address: string): File {
  const type = mimeType(address.split(/[?#]/, 1)[0]!) ?? ''
  if (!/^(audio|video)/.test(type)) return file
  return new File([file], file.name, { type, lastModified: file.lastModified })
}
