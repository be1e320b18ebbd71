import type { UploadStatus } from '../../../model/message/UploadStatus'

/** One file for `FileUploadService`. Its caller sets the status from what came of it. */
export class CommonUploadModel {
  /** Pairs the back end's answer with this file. */
  readonly fileUid = crypto.randomUUID()
  /** Set once the file is stored there. */
  fileUrl: string | undefined
  status: UploadStatus = 'loading'

  constructor(
    readonly bytes: Blob,
    readonly mimeType: string,
    readonly fileName: string,
    /** Where the bytes came from; by it a caller finds its file again. */
    readonly path: string,
  ) {}
}
