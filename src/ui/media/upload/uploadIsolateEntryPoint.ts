import { JsonFields } from '../../../core/json/JsonFields'

/** What a worker gets, once. */
export interface UploadIsolateData {
  file: File
  uploadUrl: string
  headers: Record<string, string>
}

/** What it answers, once. */
export interface UploadIsolateResponse {
  success: boolean
  fileUrl?: string | undefined
  thumbnailUrl?: string | undefined
  size?: number | undefined
  content?: string | undefined
  error?: string
}

/** Sends one file. A slow network gets all the time it needs. */
export async function uploadIsolateEntryPoint(data: UploadIsolateData): Promise<UploadIsolateResponse> {
  const { file, uploadUrl, headers } = data
  try {
    const body = new FormData()
    body.append('file', file)
    const reply = await fetch(uploadUrl, { method: 'POST', headers, body })
    const text = await reply.text()
    if (reply.status !== 200) throw new Error(`HTTP ${reply.status}: ${text}`)
    const fields = new JsonFields(JSON.parse(text))
    return {
      success: true,
      fileUrl: fields.text('file_url'),
      thumbnailUrl: fields.text('thumbnail_url'),
      size: fields.integer('size'),
      content: fields.text('content'),
    }
  } catch (error) {
    return { success: false, error: error instanceof Error ? error.message : String(error) }
  }
}
