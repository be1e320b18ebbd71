const videoExtensions = /mp4|avi|mov|wmv|flv|mkv|webm|m4v|3gp|3g2|mpg|mpeg|ts|vob|rm|ogv/

/** Checks the extension of a path or URL, with or without a query. */
export const isVideo = (path: string): boolean =>
  videoExtensions.test(path.slice(path.lastIndexOf('.') + 1).toLowerCase())
