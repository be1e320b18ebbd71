const videoExtensions = /mp4|avi|mov|wmv|flv|mkv|webm|m4v|3gp|3g2|mpg|mpeg|ts|vob|rm|ogv/

/**
 * Looks for a video extension anywhere after the last dot, because a query may follow: "clip.mp4?t=1". Only for URLs of
 * media files: "x.com/charts" contains "ts".
 */
export const isVideo = (path: string): boolean =>
  videoExtensions.test(path.slice(path.lastIndexOf('.') + 1).toLowerCase())
