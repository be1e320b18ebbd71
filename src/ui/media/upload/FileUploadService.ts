/*
 * Asks the back end for one encrypted upload target per file, decrypts them, sends the file bytes
 * to the resulting URLs in parallel, and then reports the successful ones to the back end. All
 * targets are decrypted before the first upload starts, so a bad or expired token stops the whole
 * call with nothing sent. The `fileUrl` of each model carries the outcome: `upload` sets or clears
 * it, and `uploadFiles` reads it to decide what to register and what to report as failed.
 */
import { ask } from '../../../core/api/ask'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { type Decoded, number, parseJson, recordOf, strictly, text } from '../../../core/json/Codec'
import { S } from '../../../l10n/S'
import { getPresignedUrls, registerFiles } from '../../../model/message/fileEndpoints'
import { putFile } from '../../../platform/files/putFile'
import { serverClock } from '../../../platform/serverClock'
import type { CommonUploadModel } from './CommonUploadModel'

/**
 * In bytes. AES-CBC needs an initialization vector of exactly one 16-byte block, which the token
 * carries in front of the ciphertext.
 */
const ivLength = 16

const UploadTarget = strictly(recordOf({ upload_url: text, file_url: text, expires_at: number }))

type EncryptedUploadTarget = Decoded<typeof getPresignedUrls.response>['items'][number]

export class TokenExpiredException extends Error {
  override name = 'TokenExpiredException'
}

/** Uploads files to presigned URLs from the back end, and then registers them there. */
export class FileUploadService {
  constructor(private readonly passphrase: string | undefined = import.meta.env.VITE_UPLOAD_PASSPHRASE) {}

  /** Rejects if any upload failed. The other files are registered anyway and have their `fileUrl`. */
  async uploadFiles(files: CommonUploadModel[]): Promise<CommonUploadModel[]> {
    if (files.length === 0) throw new RangeError('File list cannot be empty.')
    const { data, text: errorText } = await ask(getPresignedUrls, {
      files: files.map(({ fileUid, fileName, mimeType }) => ({
        file_uid: fileUid,
        filename: fileName,
        content_type: mimeType,
      })),
    })
    if (!data) throw new Error(`Failed to get presigned URLs: ${errorText}`)
    if (data.items.length !== files.length) {
      throw new Error('Mismatch between requested files and received presigned URLs.')
    }
    const targets = []
    for (const item of data.items) targets.push(await this.decryptTarget(item, files))

    await Promise.all(targets.map(({ file, uploadUrl, fileUrl }) => this.upload(file, uploadUrl, fileUrl)))
    // A status other than 200 doesn't reject but leaves `fileUrl` undefined. If one of three files
    // gets a 403, the other two are registered first, and then the error below names the third.
    const uploaded = targets.map(({ file }) => file).filter((file) => file.fileUrl)
    if (uploaded.length > 0) await this.register(uploaded)
    const failed = files.filter((file) => !file.fileUrl)
    if (failed.length > 0) throw new Error(`Not uploaded: ${failed.map((file) => file.fileName).join(', ')}`)
    return files
  }

  /** Decrypts the URLs for a file. Rejects if they have expired. */
  async decryptToken(token: string): Promise<Decoded<typeof UploadTarget>> {
    if (!this.passphrase) throw new Error('Uploads are not set up: VITE_UPLOAD_PASSPHRASE is missing.')
    // Hashing turns a passphrase of any length into the 32 bytes of an AES-256 key.
    const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(this.passphrase))
    const key = await crypto.subtle.importKey('raw', digest, 'AES-CBC', false, ['decrypt'])
    // `atob` returns one character per byte, so the character codes are the bytes.
    const bytes = Uint8Array.from(atob(token), (char) => char.charCodeAt(0))
    const iv = bytes.slice(0, ivLength)
    const decrypted = await crypto.subtle.decrypt({ name: 'AES-CBC', iv }, key, bytes.slice(ivLength))
    const target = UploadTarget.read(parseJson(new TextDecoder().decode(decrypted)))
    if (!target) throw new TypeError('The upload URL can’t be decoded')
    // The clock counts milliseconds and `expires_at` seconds. With `expires_at` 1000, a clock at
    // 1000000 still passes and 1000500 doesn't. Without `expires_at`, the check is skipped.
    if (target.expires_at !== undefined && serverClock.now() / 1000 > target.expires_at) {
      throw new TokenExpiredException('Token expired')
    }
    return target
  }

  private async decryptTarget(
    { file_uid, encrypted_token }: EncryptedUploadTarget,
    files: CommonUploadModel[],
  ) {
    // Matches by ID, so the response may list the files in another order.
    const file = files.find(({ fileUid }) => fileUid === file_uid)
    if (!file) throw new Error(`File not found for file_uid: ${file_uid}`)
    const { upload_url: uploadUrl, file_url: fileUrl } = await this.decryptToken(encrypted_token)
    if (!uploadUrl || !fileUrl) throw new TypeError('The response contains no upload URL for the file')
    return { file, uploadUrl, fileUrl }
  }

  private async upload(file: CommonUploadModel, uploadUrl: string, fileUrl: string): Promise<void> {
    const status = await putFile(uploadUrl, file.bytes, file.mimeType)
    // Also clears a URL left from an earlier attempt, as the file would otherwise count as
    // uploaded.
    file.fileUrl = status === 200 ? fileUrl : undefined
    if (!file.fileUrl) showFailToast(S.current.imageUploadFailedItWillWorkNextTime)
  }

  private async register(files: CommonUploadModel[]): Promise<void> {
    const { data, text: errorText } = await ask(registerFiles, {
      files: files.map(({ fileUrl = '', fileName, mimeType, bytes }) => ({
        file_url: fileUrl,
        file_title: fileName,
        mime_type: mimeType,
        size: bytes.size,
      })),
    })
    if (!data) throw new Error(`Failed to process files: ${errorText}`)
  }
}
