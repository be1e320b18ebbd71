/** In ms: 30 seconds, plus the time that the file takes at 4 kB/s. */
export const uploadTimeout = (file: Blob) => 30_000 + file.size / 4

/** Resolves to the HTTP status, or to undefined if there was no response in time. */
export async function putFile(url: string, file: Blob, type: string): Promise<number | undefined> {
  const signal = AbortSignal.timeout(uploadTimeout(file))
  const options = { method: 'PUT', headers: { 'Content-Type': type }, body: file, signal }
  const response = await fetch(url, options).catch(() => undefined)
  return response?.status
}
