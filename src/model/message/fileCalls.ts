import { endpoint, idempotentEndpoint } from '../../core/api/endpoint'
import { integer, listOf, recordOf, required, strictly, text } from '../../core/json/Codec'

/** Picks an address in the cloud for each file. It comes enciphered; see `FileUploadService`. */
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

/** Tells the back end of files that are in the cloud now. */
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
  // It may have nothing to say about them.
  { ...RegisteredFiles, read: (value) => (value === null ? [] : RegisteredFiles.read(value)) },
)

/** Takes one file as the part "file" of a form, which a worker sends: see `ImageUploadUtilGroupChat`. */
export const uploadFile = endpoint(
  'POST',
  '/api/file/group_chat/upload',
  {},
  strictly(recordOf({ file_url: text, thumbnail_url: text, size: integer, content: text })),
)

/** Makes a picture in the cloud that of the user's account. */
export const updateUserAvatar = idempotentEndpoint('POST', '/api/file/process/avatar', {
  file_url: text,
  content_type: text,
  file_key: text,
})
