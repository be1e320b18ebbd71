import type { UploadStatus } from './UploadStatus'

/** A file that waits in the composer to be sent. */
export interface MessageUploadModel {
  /** Where the file is on this phone; no other entry has the same. */
  readonly path: string
  readonly name: string
  readonly mimeType: string
  readonly status: UploadStatus
  /** It has failed because no answer came. */
  readonly isUnanswered?: boolean | undefined
  /** This and the rest are known when the file is uploaded. */
  readonly fileUrl?: string | undefined
  readonly thumbnailUrl?: string | undefined
  readonly size?: number | undefined
}
