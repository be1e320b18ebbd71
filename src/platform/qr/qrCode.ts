import encodeQR, { type ErrorCorrection } from 'qr'

export type { ErrorCorrection }

/**
 * The dark modules of the text's symbol, row by row, without a margin. The symbol is the smallest that holds the text,
 * or of this version; a longer text gets a larger one.
 */
export function qrModules(text: string, ecc: ErrorCorrection = 'low', version?: number): boolean[][] {
  const encode = (version?: number) => encodeQR(text, 'raw', { ecc, border: 1, ...(version && { version }) })
  const smallest = encode()
  const size = 19 + 4 * (version ?? 0)
  const modules = smallest.length < size ? encode(version) : smallest
  return modules.slice(1, -1).map((row) => row.slice(1, -1))
}
