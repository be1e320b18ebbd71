/** An upload may take as long as on a line that carries four bytes a millisecond, and a moment more. */
export const uploadTimeout = (file: Blob) => 30_000 + file.size / 4

/** Stores a file at this address. Resolves to the status of the answer; undefined when there was none in time. */
export async function uploadFile(address: string, file: Blob, type: string): Promise<number | undefined> {
  const signal = AbortSignal.timeout(uploadTimeout(file))
  const options = { method: 'PUT', headers: { 'Content-Type': type }, body: file, signal }
  const reply = await fetch(address, options).catch(() => undefined)
  return reply?.status
}
