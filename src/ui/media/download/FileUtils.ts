import { ApiProvider } from '../../../core/ApiProvider'
import { Global } from '../../../core/environment/Global'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { locator } from '../../../core/ServiceLocator'
import { localFiles } from '../../../platform/files/localFiles'
import { saveToDownloads } from '../../../platform/files/saveToDownloads'
import { isCaptivePortalPage } from '../../../platform/isCaptivePortalPage'

interface DownloadOptions {
  fileName: string
  /** An address, or a path of the back end, which is asked by POST with the `body`. */
  url: string
  body?: object
  /** From 0 to 1; not called while the length is unknown. */
  onProgress?: (fraction: number) => void
  onComplete?: (path: string) => void
}

const downloadTimeout = 600_000

/** Brings files into the phone's downloads. Cancelled once, it stays closed: the next download takes a new one. */
export class FileUtils {
  private readonly abortController = new AbortController()

  /** Resolves to the file's local path; undefined when there is none. */
  async downloadFile({
    fileName,
    url,
    body,
    onProgress,
    onComplete,
  }: DownloadOptions): Promise<string | undefined> {
    try {
      const reply = await this.request(url, body)
      if (!reply.ok || (await isCaptivePortalPage(reply)))
        throw new Error(`${reply.status} ${reply.statusText}`)
      const content = await readWithProgress(reply, onProgress)
      this.abortController.signal.throwIfAborted()
      const name = this.sanitizeFileName(fileName)
      saveToDownloads(content, name)
      const path = localFiles.add(content, name)
      onComplete?.(path)
      return path
    } catch (error) {
      inAppLogUtil.logError(`The download has failed: ${error}`)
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
    const address = new URL(url, Global.globalBaseUrl)
    if (address.origin !== Global.globalBaseUrl) throw new Error(`${url} is no path of the back end`)
    return fetch(address, {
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

async function readWithProgress(reply: Response, onProgress?: (fraction: number) => void): Promise<Blob> {
  // Of a compressed answer the length says little, and other hosts don't tell whether it is one.
  const isPlain = !reply.headers.get('Content-Encoding')
  const total = isPlain ? Number(reply.headers.get('Content-Length')) : 0
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let received = 0
  for await (const piece of reply.body ?? []) {
    pieces.push(piece as Uint8Array<ArrayBuffer>)
    received += piece.length
    if (total > 0) onProgress?.(Math.min(1, received / total))
  }
  return new Blob(pieces, { type: reply.headers.get('Content-Type') ?? '' })
}
