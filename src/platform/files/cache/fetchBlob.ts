/** Larger files aren't cached. */
export const maxCachedFileBytes = 64 * 1024 * 1024

/** Thrown for images that are too large, because a message can link to any file as its image. */
export class FileTooLargeError extends Error {}

interface FetchBlobOptions {
  cache?: RequestCache | undefined
  /** Aborts the download as soon as it turns out to be larger. */
  maxBytes?: number
  signal?: AbortSignal | undefined
  /** Gets the downloaded fraction, from 0 to 1, if the size is known. */
  onProgress?: ((fraction: number) => void) | undefined
}

export async function fetchBlob(
  url: string,
  { cache, maxBytes, signal, onProgress }: FetchBlobOptions,
): Promise<Blob> {
  const response = await fetch(url, {
    credentials: 'omit',
    cache: cache ?? 'default',
    signal: signal ?? null,
  })
  if (!response.ok) throw new Error(`${url} responded with ${response.status}`)
  const { body, headers } = response
  // A compressed file is larger than its Content-Length.
  const length = headers.has('Content-Encoding') ? 0 : Number(headers.get('Content-Length'))
  const limit = maxBytes ?? Number.POSITIVE_INFINITY
  if (length > limit) {
    void body?.cancel()
    throw new FileTooLargeError(url)
  }
  // Count the bytes to report progress, or to enforce the limit if the length is unknown.
  const needsByteCount = length ? onProgress : maxBytes
  if (!body || !needsByteCount) return response.blob()
  let received = 0
  let reportedPercent = 0
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(chunk, controller) {
      received += chunk.length
      if (received > limit) return controller.error()
      // Report each full percent only once.
      const percent = length && Math.min(100, Math.floor((received / length) * 100))
      if (percent > reportedPercent) onProgress?.(percent / 100)
      reportedPercent = percent
      controller.enqueue(chunk)
    },
  })
  return new Response(body.pipeThrough(counter), { headers }).blob().catch((error) => {
    // Replace the browser's own error for a broken stream.
    throw received > limit ? new FileTooLargeError(url) : error
  })
}
