/** AVIF images start with an `ftyp` box of at least this length, like MP4 videos. */
const ftypBoxLength = 12

/**
 * Cuts off the video of a motion photo, which shows what happened just before, with sound. Searches the whole file for
 * its `ftyp` box, because not all phones mention the video in the metadata.
 */
export async function removeVideo(photo: Blob): Promise<Blob> {
  const content = new TextDecoder('latin1').decode(await photo.slice(ftypBoxLength).arrayBuffer())
  const videoStart = content.search(/\0\0\0.ftyp/s)
  return videoStart === -1 ? photo : photo.slice(0, ftypBoxLength + videoStart, photo.type)
}
