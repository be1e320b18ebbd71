import { page } from '../core/navigator/page'

/** The text of a QR code that the app can't handle, or a photo without a QR code. */
export type UnrecognizedScan = { text: string } | { photo: File }

export const unrecognizedScanPage = page<UnrecognizedScan>(
  '/QrcodeScanResultPage',
  async () => (await import('./scan/QrcodeScanResultPage')).QrcodeScanResultPage,
)
