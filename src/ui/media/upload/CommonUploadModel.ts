import type { UploadStatus } from '../../../model/message/UploadStatus'

/** A file to upload with `FileUploadService`. The caller sets the status afterwards. */
export class CommonUploadModel {
  /** Identifies this file in the back end's response. */
  readonly fileUid = crypto.randomUUID()
  /** Set once the file has been uploaded. */
  fileUrl: string | undefined
  status: UploadStatus = 'loading'

  constructor(
    readonly bytes: Blob,
    readonly mimeType: string,
    readonly fileName: string,
    /** The local path, by which callers recognize the file. */
    readonly path: string,
  ) {}
}
