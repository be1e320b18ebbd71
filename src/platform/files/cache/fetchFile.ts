/** In bytes. A phone keeps no larger file. */
export const maxCachedFileBytes = 64 * 1024 * 1024

/** A message can name whatever it likes as its picture. */
export class FileTooLargeError extends Error {}

interface FetchFileOptions {
  cache?: RequestCache | undefined
  /** In bytes: what turns out to be larger is given up while it comes. */
  maxBytes?: number
  /** Ends it on its way. */
  signal?: AbortSignal | undefined
  /** Hears from 0 to 1 how much has come, where the length is known. */
  onProgress?: ((fraction: number) => void) | undefined
}

export async function fetchFile(
  address: string,
  { cache, maxBytes, signal, onProgress }: FetchFileOptions,
): Promise<Blob> {
  const reply = await fetch(address, {
    credentials: 'omit',
    cache: cache ?? 'default',
    signal: signal ?? null,
  })
  if (!reply.ok) throw new Error(`${address} answered ${reply.status}`)
  const { body, headers } = reply
  // A packed one becomes longer than it says.
  const length = headers.has('Content-Encoding') ? 0 : Number(headers.get('Content-Length'))
  const limit = maxBytes ?? Number.POSITIVE_INFINITY
  if (length > limit) {
    void body?.cancel()
    throw new FileTooLargeError(address)
  }
  if (!body || !(length ? onProgress : maxBytes)) return reply.blob()
  let received = 0
  let told = 0
  const counter = new TransformStream<Uint8Array, Uint8Array>({
    transform(piece, controller) {
      received += piece.length
      if (received > limit) return controller.error()
      // Each full percent once.
      const percent = length && Math.min(100, Math.floor((received / length) * 100))
      if (percent > told) onProgress?.(percent / 100)
      told = percent
      controller.enqueue(piece)
    },
  })
  return new Response(body.pipeThrough(counter), { headers }).blob().catch((error) => {
    // The browser tells of a broken stream in words of its own.
    throw received > limit ? new FileTooLargeError(address) : error
  })
}
