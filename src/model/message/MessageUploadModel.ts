import type { UploadStatus } from './UploadStatus'

/** A file in the composer, to be sent with the next message. */
export interface MessageUploadModel {
  /** Local path of the file. Unique among the composer's files. */
  readonly path: string
  readonly name: string
  readonly mimeType: string
  readonly status: UploadStatus
  /** The last upload got no response, so it can be retried automatically. */
  readonly isUnanswered?: boolean | undefined
  // Known after the upload:
  readonly fileUrl?: string | undefined
  readonly thumbnailUrl?: string | undefined
  readonly size?: number | undefined
}
