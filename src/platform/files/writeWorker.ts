import { type WriteJob, writeWhole } from './writeWhole'

self.addEventListener('message', ({ data }: MessageEvent<WriteJob>) =>
  writeWhole(...data).then(
    () => self.postMessage(undefined),
    (error) => self.postMessage(String(error)),
  ),
)
