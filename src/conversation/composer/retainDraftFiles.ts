import { reaction } from 'mobx'
import type { ImGroupId } from '../../model/group/ids'
import { localFiles } from '../../platform/files/localFiles'
import type { UploadQueue } from '../controller/UploadQueue'

/** What is attached stays on the phone for as long as it is, also while the app is closed. Returns the way to stop. */
export function retainDraftFiles(uploads: UploadQueue, imGroupId: ImGroupId): () => void {
  const keeper = `.draft-${imGroupId}` as const
  return reaction(
    () => uploads.files.map(({ path }) => path),
    (paths, before) => {
      for (const path of paths) if (!before.includes(path)) void localFiles.persist(path, keeper)
      for (const path of before) if (!paths.includes(path)) void localFiles.releasePersisted(path, keeper)
    },
  )
}
