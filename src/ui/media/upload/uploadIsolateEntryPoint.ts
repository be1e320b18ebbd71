import { parseJson, required, validationError } from '../../../core/json/Codec'
import { formUploadEndpoint } from '../../../model/message/fileEndpoints'

/** The message that starts the worker. */
export interface UploadIsolateData {
  file: File
  uploadUrl: string
  headers: Record<string, string>
}

/** The message that the worker sends back when it's done. */
export interface UploadIsolateResponse {
  success: boolean
  /** The HTTP status. Undefined if the back end didn't respond. */
  status?: number | undefined
  fileUrl?: string | undefined
  thumbnailUrl?: string | undefined
  size?: number | undefined
  content?: string | undefined
  error?: string
}

/** In seconds without any progress. The first attempt uses `min`, each further one twice as much, up to `max`. */
const stallTimeout = { min: 60, max: 480 }

/** Uploads one file. As long as there's progress, the upload can take any time. */
export async function uploadIsolateEntryPoint(data: UploadIsolateData): Promise<UploadIsolateResponse> {
  let status: number | undefined
  try {
    const request = await postFile(data)
    const responseText = request.responseText
    const isCaptivePortalPage = request.status === 200 && /^\s*</.test(responseText)
    // Leaves `status` undefined, as the back end hasn't responded.
    if (isCaptivePortalPage) throw new Error('Got a web page instead of a response')
    status = request.status
    if (status !== 200) throw new Error(`HTTP ${status}: ${responseText}`)
    const json = parseJson(responseText)
    const errorMessage = validationError(required(formUploadEndpoint.response), json)
    if (errorMessage) throw new TypeError(errorMessage)
    const {
      file_url: fileUrl,
      thumbnail_url: thumbnailUrl,
      size,
      content,
    } = formUploadEndpoint.response.read(json) ?? {}
    return { success: true, status, fileUrl, thumbnailUrl, size, content }
  } catch (error) {
    return { success: false, status, error: error instanceof Error ? error.message : String(error) }
  }
}

/**
 * Sends a new request with twice the timeout when the upload stalls, because connections can die without an error. Once
 * the whole file has been sent, the response can take any time.
 */
function postFile(data: UploadIsolateData, timeout = stallTimeout.min): Promise<XMLHttpRequest> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    let stalledSeconds = 0
    let uploadSeconds = 0
    // Counts timer ticks instead of comparing timestamps, because the upload may continue while the phone sleeps. The
    // more time a restart would waste, the longer the upload may stall.
    const timer = setInterval(() => {
      stalledSeconds++
      if (stalledSeconds > timeout + uploadSeconds) request.abort()
    }, 1000)
    request.upload.onprogress = () => {
      uploadSeconds += stalledSeconds
      stalledSeconds = 0
    }
    request.upload.onload = () => clearInterval(timer)
    request.onloadend = () => clearInterval(timer)
    request.onload = () => resolve(request)
    request.onerror = () => reject(new TypeError('No response'))
    request.onabort = () => {
      if (timeout < stallTimeout.max) resolve(postFile(data, timeout * 2))
      else reject(new Error('The upload has stalled'))
    }
    request.open('POST', data.uploadUrl)
    for (const [name, value] of Object.entries(data.headers)) request.setRequestHeader(name, value)
    const body = new FormData()
    body.append('file', data.file)
    request.send(body)
  })
}
