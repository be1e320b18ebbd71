/** The host in a URL. Empty if the text isn't a URL. */
export const hostOf = (url: string): string => url.split('//')[1]?.split('/')[0] ?? ''
