/** Size of the marker at the start of an AVIF image, which also marks the start of an MP4 video. */
const startLength = 12

/**
 * Cuts off the video behind a photo. Many phones also record what happens just before it, with sound. Searches the whole
 * file, because not all of them mention the video in the metadata.
 */
export async function removeVideo(photo: Blob): Promise<Blob> {
  const content = new TextDecoder('latin1').decode(await photo.slice(startLength).arrayBuffer())
  const videoStart = content.search(/\0\0\0.ftyp/s)
  return videoStart === -1 ? photo : photo.slice(0, startLength + videoStart, photo.type)
}
