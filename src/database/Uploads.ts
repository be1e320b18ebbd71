import { unsetInteger } from '../core/json/unsetInteger'

/** A photo that a user has picked or taken. There is one row a file, whoever picked it. */
export class Uploads {
  id = unsetInteger
  /** Who picked it first; empty when nobody was signed in. */
  userId?: string
  localPath = ''
  /** Empty when the file could not be read. */
  localFileMd5 = ''
  remotePath?: string
  /** In bytes. */
  size = unsetInteger
  /** When it was last picked, in milliseconds since the epoch. */
  uploadTime = unsetInteger
  /** The kind of upload; 0 is a picked photo. */
  type = unsetInteger
  /** The file's entry in the phone's photo gallery. */
  mediaStoreId?: string

  constructor(values: Partial<Uploads> = {}) {
    Object.assign(this, values)
  }
}
