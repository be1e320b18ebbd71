import { ApiProvider } from '../../core/ApiProvider'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'

/** The user's own group with the assistant, made when there is none yet. Empty when the back end gives none. */
export async function createZorviGroup(): Promise<string> {
  const { status, body } = await locator.find(ApiProvider).post('/api/group_chat/create_group_zorvi', {
    source: 2,
    is_pre_existing_artifact: false,
    cardinality: 1,
    group_type: 0,
    group_name: 'Zorvi',
  })
  const { third_chat_group_id: imGroupId, cooperation_group_id: groupId } = body ?? {}
  if (status !== 200 || typeof imGroupId !== 'string' || imGroupId === '') return ''
  const storage = locator.find(StorageService)
  storage.setUserZorviGroupId(imGroupId)
  if (typeof groupId === 'string') storage.setUserZorviSystemGroupId(imGroupId, groupId)
  return imGroupId
}
