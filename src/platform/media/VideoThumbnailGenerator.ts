import { limitConcurrency } from './limitConcurrency'

const runLimited = limitConcurrency(3)
const loadTimeout = 20_000
const thumbnailUrls = new Map<string, Promise<string | undefined>>()

interface ThumbnailOptions {
  maxWidth: number
  maxHeight: number
  /** Of the JPEG, from 0 to 100. */
  quality: number
}

export const VideoThumbnailGenerator = {
  /**
   * An address that shows the first picture of a film, the same each time. Undefined when the film's host lets
   * nobody read it, or it is none.
   */
  generateThumbnail(url: string, size: ThumbnailOptions): Promise<string | undefined> {
    const key = [url, size.maxWidth, size.maxHeight, size.quality].join('-')
    let thumbnail = thumbnailUrls.get(key)
    if (!thumbnail) {
      thumbnail = runLimited(() => firstFrame(url, size)).then(URL.createObjectURL, (error) => {
        thumbnailUrls.delete(key)
        console.debug(`${url} shows no first picture:`, error)
        return undefined
      })
      thumbnailUrls.set(key, thumbnail)
    }
    return thumbnail
  },
}

async function firstFrame(url: string, { maxWidth, maxHeight, quality }: ThumbnailOptions): Promise<Blob> {
  const video = document.createElement('video')
  try {
    await new Promise((resolve, reject) => {
      video.onloadeddata = resolve
      video.onerror = () => reject(video.error)
      setTimeout(() => reject(new Error('It takes too long')), loadTimeout)
      video.crossOrigin = 'anonymous'
      video.muted = true
      video.preload = 'auto'
      video.src = `${url}#t=0.001`
      // An iPhone would be content with the film's size.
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
