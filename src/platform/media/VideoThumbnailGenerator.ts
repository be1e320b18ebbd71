import { takingTurns } from './takingTurns'

const inTurn = takingTurns(3)
const longestWait = 20_000
const made = new Map<string, Promise<string | undefined>>()

interface Size {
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
  generateThumbnail(url: string, size: Size): Promise<string | undefined> {
    const key = [url, size.maxWidth, size.maxHeight, size.quality].join('-')
    let thumbnail = made.get(key)
    if (!thumbnail) {
      thumbnail = inTurn(() => firstFrame(url, size)).then(URL.createObjectURL, (error) => {
        made.delete(key)
        console.debug(`${url} shows no first picture:`, error)
        return undefined
      })
      made.set(key, thumbnail)
    }
    return thumbnail
  },
}

async function firstFrame(url: string, { maxWidth, maxHeight, quality }: Size): Promise<Blob> {
  const video = document.createElement('video')
  try {
    await new Promise((resolve, reject) => {
      video.onloadeddata = resolve
      video.onerror = () => reject(video.error)
      setTimeout(() => reject(new Error('It takes too long')), longestWait)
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
