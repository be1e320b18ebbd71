import { ApiProvider } from '../../../core/ApiProvider'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { JsonFields } from '../../../core/json/JsonFields'
import { locator } from '../../../core/ServiceLocator'
import type { CommonUploadModel } from './CommonUploadModel'

const ivLength = 16

export class TokenExpiredException extends Error {
  override name = 'TokenExpiredException'
}

/** Stores files in the cloud, each at an address that the back end has picked, and tells it when they are there. */
export class FileUploadService {
  private readonly api = locator.find(ApiProvider)

  constructor(private readonly passphrase: string | undefined = import.meta.env.VITE_UPLOAD_PASSPHRASE) {}

  /** Fails when one of them could not be stored; those that could have their `fileUrl` then. */
  async uploadFiles(files: CommonUploadModel[]): Promise<CommonUploadModel[]> {
    if (files.length === 0) throw new RangeError('File list cannot be empty.')
    const reply = await this.api.post('/api/file/presigned-url', {
      files: files.map(({ fileUid, fileName, mimeType }) => ({
        file_uid: fileUid,
        filename: fileName,
        content_type: mimeType,
      })),
    })
    if (reply.status !== 200) throw new Error(`Failed to get presigned URLs: ${reply.text}`)
    const items = new JsonFields(reply.body).list('items')
    if (!items) throw new TypeError('The answer has no "items"')
    if (items.length !== files.length) {
      throw new Error('Mismatch between requested files and received presigned URLs.')
    }
    const targets = []
    for (const item of items) targets.push(await this.targetOf(new JsonFields(item), files))

    await Promise.all(targets.map(({ file, uploadUrl, fileUrl }) => this.put(file, uploadUrl, fileUrl)))
    const stored = targets.map(({ file }) => file).filter((file) => file.fileUrl)
    if (stored.length > 0) await this.register(stored)
    const failed = files.filter((file) => !file.fileUrl)
    if (failed.length > 0) throw new Error(`Not uploaded: ${failed.map((file) => file.fileName).join(', ')}`)
    return files
  }

  /** Where a file is to go. Fails when the address has run out. */
  async decryptToken(token: string): Promise<JsonFields> {
    if (!this.passphrase) throw new Error('Uploads are not set up: VITE_UPLOAD_PASSPHRASE is missing.')
    const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(this.passphrase))
    const key = await crypto.subtle.importKey('raw', digest, 'AES-CBC', false, ['decrypt'])
    const bytes = Uint8Array.from(atob(token), (char) => char.charCodeAt(0))
    const iv = bytes.slice(0, ivLength)
    const plain = await crypto.subtle.decrypt({ name: 'AES-CBC', iv }, key, bytes.slice(ivLength))
    const target = new JsonFields(JSON.parse(new TextDecoder().decode(plain)))
    const expiresAt = target.number('expires_at')
    if (expiresAt !== undefined && Date.now() / 1000 > expiresAt) {
      throw new TokenExpiredException('Token expired')
    }
    return target
  }

  private async targetOf(item: JsonFields, files: CommonUploadModel[]) {
    const uid = item.text('file_uid')
    const file = files.find(({ fileUid }) => fileUid === uid)
    if (!file) throw new Error(`File not found for file_uid: ${uid}`)
    const target = await this.decryptToken(item.text('encrypted_token') ?? '')
    const uploadUrl = target.text('upload_url')
    const fileUrl = target.text('file_url')
    if (!uploadUrl || !fileUrl) throw new TypeError('The answer names no address for the file')
    return { file, uploadUrl, fileUrl }
  }

  private async put(file: CommonUploadModel, uploadUrl: string, fileUrl: string): Promise<void> {
    const headers = { 'Content-Type': file.mimeType }
    const reply = await fetch(uploadUrl, { method: 'PUT', headers, body: file.bytes }).catch(() => undefined)
    file.fileUrl = reply?.status === 200 ? fileUrl : undefined
    if (!file.fileUrl) showFailToast('文件上传失败')
  }

  private async register(files: CommonUploadModel[]): Promise<void> {
    const reply = await this.api.post('/api/file/process/chat', {
      files: files.map(({ fileUrl, fileName, mimeType, bytes }) => ({
        file_url: fileUrl,
        file_title: fileName,
        mime_type: mimeType,
        size: bytes.size,
      })),
    })
    if (reply.status !== 200) throw new Error(`Failed to process files: ${reply.text}`)
    for (const entry of JSON.parse(reply.text) as unknown[]) {
      const fields = new JsonFields(entry)
      fields.text('file_url')
      fields.text('doc_id')
    }
  }
}
