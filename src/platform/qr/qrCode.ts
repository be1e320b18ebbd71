import encodeQR, { type ErrorCorrection } from 'qr'
import { decodeQR } from 'qr/decode.js'

export type { ErrorCorrection }

/** The dark modules of the text's symbol, row by row, without a margin. */
export const qrModules = (text: string, ecc: ErrorCorrection = 'low', version?: number): boolean[][] =>
  encodeQR(text, 'raw', { ecc, border: 1, ...(version && { version }) })
    .slice(1, -1)
    .map((row) => row.slice(1, -1))

/** The text of the code in a picture; undefined when there is none that can be read. */
export function readQrCode(picture: ImageData): string | undefined {
  try {
    return decodeQR(picture)
  } catch {
    return undefined
  }
}
