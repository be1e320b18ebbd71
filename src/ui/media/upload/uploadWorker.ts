/*
 * Uploads the file from each message and posts the result back.
 */
import { type UploadIsolateData, uploadIsolateEntryPoint } from './uploadIsolateEntryPoint'

self.addEventListener('message', async ({ data }: MessageEvent<UploadIsolateData>) => {
  self.postMessage(await uploadIsolateEntryPoint(data))
})
