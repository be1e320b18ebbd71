/** From the page to the worker, which replies with the same id. */
export interface CacheRequest {
  id: number
  /** "stop" cancels the request with the same id, and gets no reply of its own. */
  action: 'file' | 'holds' | 'forget' | 'clear' | 'stop'
  url: string
  /** Reject the file if it's too large to cache. For images and videos, because messages can link to any file. */
  onlyIfCacheable?: boolean
  /** Whether to report the progress of the download. */
  reportsProgress?: boolean
  /** How to use the browser's HTTP cache. */
  cache?: RequestCache
}

/** A reply with `progress`, from 0 to 1, is followed by others. */
export interface CacheReply {
  id: number
  progress?: number
  result?: Blob | boolean
  error?: string
  isTooLarge?: boolean
}

/** Tells all tabs which files were deleted or replaced, because object URLs made from them are unreadable now. */
export const fileInvalidationChannel = 'file-cache-gone'
