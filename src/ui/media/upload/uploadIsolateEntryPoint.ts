import { parseJson, required, validationError } from '../../../core/json/Codec'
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

/** In seconds: so long nothing may move while the file goes out. */
const stallTimeout = { min: 60, max: 480 }

/** Sends one file. A slow network gets all the time it needs. */
export async function uploadIsolateEntryPoint(data: UploadIsolateData): Promise<UploadIsolateResponse> {
  let status: number | undefined
  try {
    const reply = await postFile(data)
    const answer = reply.responseText
    // Nobody has refused the file where a network wants a sign-in first.
    if (reply.status === 200 && /^\s*</.test(answer)) throw new Error('A web page in place of an answer')
    status = reply.status
    if (status !== 200) throw new Error(`HTTP ${status}: ${answer}`)
    const json = parseJson(answer)
    const fault = validationError(required(uploadFile.response), json)
    if (fault) throw new TypeError(fault)
    const {
      file_url: fileUrl,
      thumbnail_url: thumbnailUrl,
      size,
      content,
    } = uploadFile.response.read(json) ?? {}
    return { success: true, status, fileUrl, thumbnailUrl, size, content }
  } catch (error) {
    return { success: false, status, error: error instanceof Error ? error.message : String(error) }
  }
}

/**
 * Lines die without a word: when nothing moves any more, it begins anew, and waits twice as long the next time. Once all
 * is sent, the back end may take its time.
 */
function postFile(data: UploadIsolateData, longestSilence = stallTimeout.min): Promise<XMLHttpRequest> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    let silence = 0
    let moving = 0
    // Counted, not measured: while the phone sleeps, the file may go on. Slow lines are silent for long, and to begin anew
    // costs all the time that it has been moving: so much longer it waits.
    const timer = setInterval(() => {
      if (++silence > longestSilence + moving) request.abort()
    }, 1000)
    request.upload.onprogress = () => {
      moving += silence
      silence = 0
    }
    request.upload.onload = () => clearInterval(timer)
    request.onloadend = () => clearInterval(timer)
    request.onload = () => resolve(request)
    request.onerror = () => reject(new TypeError('No answer'))
    request.onabort = () => {
      if (longestSilence < stallTimeout.max) resolve(postFile(data, longestSilence * 2))
      else reject(new Error('Nothing moves'))
    }
    request.open('POST', data.uploadUrl)
    for (const [name, value] of Object.entries(data.headers)) request.setRequestHeader(name, value)
    const body = new FormData()
    body.append('file', data.file)
    request.send(body)
  })
}
