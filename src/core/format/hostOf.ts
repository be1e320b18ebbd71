/** Where a web page lies, empty when the text is no address of one. */
export const hostOf = (url: string): string => url.split('//')[1]?.split('/')[0] ?? ''
