import { reaction } from 'mobx'
import type { ImGroupId } from '../../model/group/ids'
import { localFiles } from '../../platform/files/localFiles'
import type { AttachmentUploads } from '../controller/AttachmentUploads'

/**
 * Keeps attached files on the device until they are sent or removed, even while the app is closed. Returns an
 * unsubscribe function.
 */
export function retainDraftFiles(uploads: AttachmentUploads, imGroupId: ImGroupId): () => void {
  const owner = `.draft-${imGroupId}` as const
  return reaction(
    () => uploads.files.map(({ path }) => path),
    (paths, previousPaths) => {
      for (const path of paths) if (!previousPaths.includes(path)) void localFiles.persist(path, owner)
      for (const path of previousPaths)
        if (!paths.includes(path)) void localFiles.releasePersisted(path, owner)
    },
  )
}
