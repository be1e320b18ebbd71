/** Whether a picture has several frames. Now and then a still GIF of some megabytes counts as well. */
export function isMoving(file) {
  const sign = file.toString('latin1', 0, 16)
  // Each frame begins with its pause.
  if (sign.startsWith('GIF8')) return file.toString('latin1').split('!\xf9\x04').length > 2
  if (sign.startsWith('\x89PNG')) return file.subarray(0, file.indexOf('IDAT')).includes('acTL')
  return sign.endsWith('VP8X') && (file[20] & 2) > 0
}
