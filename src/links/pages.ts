import { page } from '../core/navigator/page'

/** The text of a code that leads nowhere in the app, or the photo in which there was none. */
export type UnrecognizedScan = { text: string } | { photo: File }

export const qrcodeScanResultPage = page<UnrecognizedScan>(
  '/QrcodeScanResultPage',
  async () => (await import('./scan/QrcodeScanResultPage')).QrcodeScanResultPage,
)
