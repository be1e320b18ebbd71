import { ApiProvider } from '../../../core/ApiProvider'
import { Global } from '../../../core/environment/Global'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { locator } from '../../../core/ServiceLocator'
import { localFiles } from '../../../platform/files/localFiles'
import { saveToDownloads } from '../../../platform/files/saveToDownloads'
import { isCaptivePortalPage } from '../../../platform/isCaptivePortalPage'

interface DownloadOptions {
  fileName: string
  /** An absolute URL, or a path of the back end, which gets a POST request with the `body`. */
  url: string
  body?: object
  /** From 0 to 1. Not called if the length is unknown. */
  onProgress?: (fraction: number) => void
  onComplete?: (path: string) => void
}

const downloadTimeout = 600_000

/** Downloads files to the phone. Use a new instance after `cancelDownload`. */
export class FileUtils {
  private readonly abortController = new AbortController()

  /** Resolves to the file's local path, or undefined if the download failed or was cancelled. */
  async downloadFile({
    fileName,
    url,
    body,
    onProgress,
    onComplete,
  }: DownloadOptions): Promise<string | undefined> {
    try {
      const response = await this.request(url, body)
      if (!response.ok || (await isCaptivePortalPage(response)))
        throw new Error(`${response.status} ${response.statusText}`)
      const content = await readWithProgress(response, onProgress)
      this.abortController.signal.throwIfAborted()
      const name = this.sanitizeFileName(fileName)
      saveToDownloads(content, name)
      const path = localFiles.add(content, name)
      onComplete?.(path)
      return path
    } catch (error) {
      inAppLogUtil.logError(`Download failed: ${error}`)
      return undefined
    }
  }

  sanitizeFileName(name: string): string {
    return name.replace(/[<>:"/\\|?*]/g, '_')
  }

  cancelDownload(): void {
    this.abortController.abort()
  }

  private request(url: string, body: object = {}): Promise<Response> {
    const { signal } = this.abortController
    if (/^https?:/i.test(url)) return fetch(url, { credentials: 'omit', signal })
    const backendUrl = new URL(url, Global.globalBaseUrl)
    if (backendUrl.origin !== Global.globalBaseUrl) throw new Error(`${url} isn't a path of the back end`)
    return fetch(backendUrl, {
      method: 'POST',
      headers: {
        Authorization: locator.find(ApiProvider).token ?? '',
        'Content-Type': 'application/json',
      },
      body: JSON.stringify(body),
      signal: AbortSignal.any([signal, AbortSignal.timeout(downloadTimeout)]),
    })
  }
}

async function readWithProgress(response: Response, onProgress?: (fraction: number) => void): Promise<Blob> {
  // `Content-Length` is the compressed size. Other origins hide `Content-Encoding`, hence the `Math.min` below.
  const isUncompressed = !response.headers.get('Content-Encoding')
  const total = isUncompressed ? Number(response.headers.get('Content-Length')) : 0
  const chunks: Uint8Array<ArrayBuffer>[] = []
  let received = 0
  for await (const chunk of response.body ?? []) {
    chunks.push(chunk as Uint8Array<ArrayBuffer>)
    received += chunk.length
    if (total > 0) onProgress?.(Math.min(1, received / total))
  }
  return new Blob(chunks, { type: response.headers.get('Content-Type') ?? '' })
}
