import { endpoint } from '../../core/api/endpoint'
import { integer, listOf, recordOf, required, strictly, text } from '../../core/json/Codec'

/** Returns an encrypted upload URL for each file. `FileUploadService` decrypts it. */
export const getPresignedUrls = endpoint(
  'POST',
  '/api/file/presigned-url',
  {
    files: listOf(
      recordOf({ file_uid: required(text), filename: required(text), content_type: required(text) }),
    ),
  },
  strictly(
    recordOf({ items: required(listOf(recordOf({ file_uid: text, encrypted_token: required(text) }))) }),
  ),
)

const RegisteredFiles = strictly(listOf(recordOf({ file_url: text, doc_id: text })))

/** Registers uploaded files with the back end. */
export const registerFiles = endpoint(
  'POST',
  '/api/file/process/chat',
  {
    files: listOf(
      recordOf({
        file_url: required(text),
        file_title: required(text),
        mime_type: required(text),
        size: required(integer),
      }),
    ),
  },
  // The response may be empty.
  { ...RegisteredFiles, read: (value) => (value === null ? [] : RegisteredFiles.read(value)) },
)

/** Takes a form with one file in the field "file". Sent by a worker, see `ImageUploadUtilGroupChat`. */
export const formUploadEndpoint = endpoint(
  'POST',
  '/api/file/group_chat/upload',
  {},
  strictly(recordOf({ file_url: text, thumbnail_url: text, size: integer, content: text })),
)
