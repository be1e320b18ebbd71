/**
 * State of a file's upload; each `MessageUploadModel` in the composer holds one.
 */
export type UploadStatus = 'loading' | 'success' | 'failed'
