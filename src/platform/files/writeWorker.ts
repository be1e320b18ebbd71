import { type WriteJob, writeFileInOldSafari } from './writeFileInOldSafari'

self.addEventListener('message', ({ data }: MessageEvent<WriteJob>) =>
  writeFileInOldSafari(...data).then(
    () => self.postMessage(undefined),
    (error) => self.postMessage(String(error)),
  ),
)
