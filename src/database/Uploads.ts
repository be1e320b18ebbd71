import { unsetInteger } from '../core/json/unsetInteger'

/** A photo that a user has picked or taken. Each file has one row, even if several accounts pick it. */
export class Uploads {
  id = unsetInteger
  /** The user who picked it first. Empty if nobody was signed in. */
  userId?: string
  localPath = ''
  /** Empty if the file couldn't be read. */
  localFileMd5 = ''
  remotePath?: string
  /** In bytes. */
  size = unsetInteger
  /** When the photo was last picked, in ms since the epoch. */
  uploadTime = unsetInteger
  /** The kind of upload: 0 is a picked photo. */
  type = unsetInteger
  /** Locates the photo. Same as `localPath`, because the web has no access to ids of the phone's photo gallery. */
  mediaStoreId?: string

  constructor(values: Partial<Uploads> = {}) {
    Object.assign(this, values)
  }
}
