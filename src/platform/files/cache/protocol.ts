/** What the page asks of the worker; the answer bears the same number. */
export interface CacheRequest {
  id: number
  action: 'file' | 'holds' | 'forget'
  address: string
}

export interface CacheReply {
  id: number
  result?: Blob | boolean
  error?: string
}

/** Here every tab hears which files are gone: what was made from them can't be read any more. */
export const goneChannel = 'file-cache-gone'
