import encodeQR, { type ErrorCorrection } from 'qr'

export type { ErrorCorrection }

/**
 * Encodes a text as rows of modules without a margin, true for dark ones. Uses the smallest version that fits the text,
 * but at least `version`.
 */
export function qrModules(text: string, ecc: ErrorCorrection = 'low', version?: number): boolean[][] {
  const encode = (version?: number) => encodeQR(text, 'raw', { ecc, border: 1, ...(version && { version }) })
  const smallest = encode()
  // A code of version 1 is 21 modules wide, each further version adds 4, and the border adds 2.
  const minSize = 19 + 4 * (version ?? 0)
  const modules = smallest.length < minSize ? encode(version) : smallest
  return modules.slice(1, -1).map((row) => row.slice(1, -1))
}
