import type { UploadStatus } from './UploadStatus'

/** A file that waits in the composer to be sent. */
export interface MessageUploadModel {
  /** Where the file is on this phone; no other entry has the same. */
  readonly path: string
  readonly name: string
  readonly mimeType: string
  readonly status: UploadStatus
  /** No answer came when it was last sent. */
  readonly isUnanswered?: boolean | undefined
  /** This and the rest are known when the file is uploaded. */
  readonly fileUrl?: string | undefined
  readonly thumbnailUrl?: string | undefined
  readonly size?: number | undefined
}
