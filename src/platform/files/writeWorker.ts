import { type WriteJob, writeAtomically } from './writeAtomically'

self.addEventListener('message', ({ data }: MessageEvent<WriteJob>) =>
  writeAtomically(...data).then(
    () => self.postMessage(undefined),
    (error) => self.postMessage(String(error)),
  ),
)
