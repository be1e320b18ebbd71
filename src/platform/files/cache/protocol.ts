/** What the page asks of the worker; the answer bears the same number. */
export interface CacheRequest {
  id: number
  /** "stop" bears the number of the request that it ends, and has no answer of its own. */
  action: 'file' | 'holds' | 'forget' | 'clear' | 'stop'
  address: string
  /** It is only shown: what is too large to be kept needn't come. */
  isPicture?: boolean
  /** Wants to hear how far a download is. */
  isWatched?: boolean
  /** What the browser's own cache is good for. */
  cache?: RequestCache
}

/** One with `progress`, from 0 to 1, is followed by others. */
export interface CacheReply {
  id: number
  progress?: number
  result?: Blob | boolean
  error?: string
  isTooLarge?: boolean
}

/** Here every tab hears which files are gone: what was made from them can't be read any more. */
export const invalidationChannel = 'file-cache-gone'
