/** Whether an image has several frames. Can be wrong for still GIFs of several megabytes. */
export function isAnimated(file) {
  const signature = file.toString('latin1', 0, 16)
  // Each GIF frame starts with these bytes, which can also occur in image data by chance.
  if (signature.startsWith('GIF8')) return file.toString('latin1').split('!\xf9\x04').length > 2
  if (signature.startsWith('\x89PNG')) return file.subarray(0, file.indexOf('IDAT')).includes('acTL')
  const webpAnimationFlag = 2
  return signature.endsWith('VP8X') && (file[20] & webpAnimationFlag) > 0
}
