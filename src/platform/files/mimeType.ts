import { lookup } from 'mrmime'

/** Looks up the type by file extension. Undefined if the extension is unknown. */
export const mimeType = (fileName: string): string | undefined =>
  fileName.includes('.') ? lookup(fileName) : undefined
