import { page } from '../core/navigator/page'

/**
 * Reads a code with the camera or from a picture, and goes where it leads. Whose code was scanned becomes a contact;
 * from anywhere else than the contacts, a chat with them opens.
 */
export const qrCodeScanPage = page<{ isFromContacts: boolean }>(
  '/QRCodeScanPage',
  async () => (await import('../links/scan/QRCodeScanPage')).QRCodeScanPage,
)
