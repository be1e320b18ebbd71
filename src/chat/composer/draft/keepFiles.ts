import { reaction } from 'mobx'
import { UploadsHelper } from '../../../database/UploadsHelper'
import { localFiles } from '../../../platform/files/localFiles'
import type { UploadQueue } from '../../controller/UploadQueue'

/** What is attached stays on the phone for as long as it is, also while the app is closed. Returns the way to stop. */
export function keepFiles(uploads: UploadQueue): () => void {
  return reaction(
    () => uploads.files.map(({ path }) => path),
    (paths, before) => {
      for (const path of paths) if (!before.includes(path)) void localFiles.keep(path)
      for (const path of before) if (!paths.includes(path)) void drop(path)
    },
  )
}

/** Photos that are offered again when the user looks for one have their own reason to stay. */
async function drop(path: string): Promise<void> {
  const isOffered = await UploadsHelper.getUploadsByLocalPath(path).catch(() => undefined)
  if (!isOffered) await localFiles.drop(path)
}
