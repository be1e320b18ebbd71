import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { Dexie } from 'dexie'
import { locator } from '../core/ServiceLocator'
import { localFiles } from '../platform/files/localFiles'
import { DBManager } from './DBManager'
import { Uploads } from './Uploads'

const pickedPhotoType = 0

export const UploadsHelper = {
  /** The ten photos that the user picked last, newest first. */
  async getMyRecentUploads(userId: string): Promise<Uploads[]> {
    return locator
      .find(DBManager)
      .collection(Uploads)
      .where('[userId+type+uploadTime]')
      .between([userId, pickedPhotoType, Dexie.minKey], [userId, pickedPhotoType, Dexie.maxKey])
      .reverse()
      .limit(10)
      .toArray()
  },

  async getUploadsByLocalPath(localPath: string): Promise<Uploads | undefined> {
    return locator.find(DBManager).collection(Uploads).get({ localPath })
  },

  /** Records that the file was just picked. The row still belongs to the user who picked it first. */
  async upsertUploadsByLocalPath(userId: string, localPath: string, mediaStoreId?: string): Promise<void> {
    const manager = locator.find(DBManager)
    const uploadTime = Date.now()
    const existingUpload = await UploadsHelper.getUploadsByLocalPath(localPath)
    const file = existingUpload ? undefined : await localFiles.file(localPath)
    const localFileMd5 = file && (await fileMd5(file))
    await manager.transaction(Uploads, async () => {
      const upload =
        (await UploadsHelper.getUploadsByLocalPath(localPath)) ??
        new Uploads({ userId, localPath, localFileMd5, size: file?.size, type: pickedPhotoType })
      upload.uploadTime = uploadTime
      upload.mediaStoreId ??= mediaStoreId
      await manager.addOrUpdate(upload)
    })
  },
}

/** The MD5 hash of a file, which is read in chunks to keep the app responsive. Empty if the file can't be read. */
export async function fileMd5(file: Blob): Promise<string> {
  try {
    const hash = md5.create()
    for await (const bytes of file.stream()) hash.update(bytes)
    return bytesToHex(hash.digest())
  } catch (error) {
    console.debug(`Error calculating MD5: ${error}`)
    return ''
  }
}
