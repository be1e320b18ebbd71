import { missingInteger } from '../core/json/missingInteger'

/** A photo that a user has picked or taken. Each file has one row, even if several accounts pick it. */
export class Uploads {
  id = missingInteger
  /** The user who picked it first. Empty if nobody was signed in. */
  userId?: string
  localPath = ''
  /** Empty if the file couldn't be read. */
  localFileMd5 = ''
  remotePath?: string
  /** In bytes. */
  size = missingInteger
  /** When the photo was last picked, in ms since the epoch. */
  uploadTime = missingInteger
  /** The kind of upload: 0 is a picked photo. */
  type = missingInteger
  /** Locates the photo. Same as `localPath`, because the web has no access to ids of the phone's photo gallery. */
  mediaStoreId?: string

  constructor(values: Partial<Uploads> = {}) {
    Object.assign(this, values)
  }
}
