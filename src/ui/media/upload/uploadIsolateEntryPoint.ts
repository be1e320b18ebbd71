import { faultIn, required, valueIn } from '../../../core/json/Codec'
import { uploadFile } from '../../../model/message/fileCalls'

/** What a worker gets, once. */
export interface UploadIsolateData {
  file: File
  uploadUrl: string
  headers: Record<string, string>
}

/** What it answers, once. */
export interface UploadIsolateResponse {
  success: boolean
  /** Of the back end's answer; absent when none came. */
  status?: number | undefined
  fileUrl?: string | undefined
  thumbnailUrl?: string | undefined
  size?: number | undefined
  content?: string | undefined
  error?: string
}

/** Sends one file. A slow network gets all the time it needs. */
export async function uploadIsolateEntryPoint(data: UploadIsolateData): Promise<UploadIsolateResponse> {
  const { file, uploadUrl, headers } = data
  let status: number | undefined
  try {
    const body = new FormData()
    body.append('file', file)
    const reply = await fetch(uploadUrl, { method: 'POST', headers, body })
    const answer = await reply.text()
    status = reply.status
    if (status !== 200) throw new Error(`HTTP ${status}: ${answer}`)
    const json = valueIn(answer)
    const fault = faultIn(required(uploadFile.answer), json)
    if (fault) throw new TypeError(fault)
    const {
      file_url: fileUrl,
      thumbnail_url: thumbnailUrl,
      size,
      content,
    } = uploadFile.answer.read(json) ?? {}
    return { success: true, status, fileUrl, thumbnailUrl, size, content }
  } catch (error) {
    return { success: false, status, error: error instanceof Error ? error.message : String(error) }
  }
}
