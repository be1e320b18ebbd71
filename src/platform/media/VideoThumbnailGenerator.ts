import { limitConcurrency } from './limitConcurrency'

const runLimited = limitConcurrency(3)
const loadTimeout = 20_000
const thumbnailUrls = new Map<string, Promise<string | undefined>>()

interface ThumbnailOptions {
  maxWidth: number
  maxHeight: number
  /** JPEG quality from 0 to 100. */
  quality: number
}

export const VideoThumbnailGenerator = {
  /**
   * Returns an object URL of the video's first frame, the same one each time. Undefined if the host doesn't allow CORS
   * requests, or if the file isn't a video.
   */
  generateThumbnail(url: string, options: ThumbnailOptions): Promise<string | undefined> {
    const key = [url, options.maxWidth, options.maxHeight, options.quality].join('-')
    let thumbnail = thumbnailUrls.get(key)
    if (!thumbnail) {
      thumbnail = runLimited(() => captureFirstFrame(url, options)).then(URL.createObjectURL, (error) => {
        thumbnailUrls.delete(key)
        console.debug(`Could not create a thumbnail of ${url}:`, error)
        return undefined
      })
      thumbnailUrls.set(key, thumbnail)
    }
    return thumbnail
  },
}

async function captureFirstFrame(
  url: string,
  { maxWidth, maxHeight, quality }: ThumbnailOptions,
): Promise<Blob> {
  const video = document.createElement('video')
  try {
    await new Promise((resolve, reject) => {
      video.onloadeddata = resolve
      video.onerror = () => reject(video.error)
      setTimeout(() => reject(new Error('Loading the video timed out')), loadTimeout)
      video.crossOrigin = 'anonymous'
      video.muted = true
      video.preload = 'auto'
      // Seek to the first frame, because some phones show nothing otherwise.
      video.src = `${url}#t=0.001`
      // Without this, iOS only loads the metadata.
      video.load()
    })
    const scale = Math.min(1, maxWidth / video.videoWidth, maxHeight / video.videoHeight)
    const canvas = new OffscreenCanvas(
      Math.max(1, Math.round(video.videoWidth * scale)),
      Math.max(1, Math.round(video.videoHeight * scale)),
    )
    canvas.getContext('2d')!.drawImage(video, 0, 0, canvas.width, canvas.height)
    return await canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 })
  } finally {
    video.onerror = null
    video.removeAttribute('src')
    video.load()
  }
}
