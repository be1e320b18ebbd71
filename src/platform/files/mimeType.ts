import { lookup } from 'mrmime'

/** By the ending of the file's name; undefined when nobody knows that ending. */
export const mimeType = (fileName: string): string | undefined =>
  fileName.includes('.') ? lookup(fileName) : undefined
