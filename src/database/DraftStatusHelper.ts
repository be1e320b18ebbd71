import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { DBManager } from './DBManager'
import { DraftStatusModel } from './DraftStatusModel'

/** Never fails: without a database there are no drafts, and errors go to the console. */
export const DraftStatusHelper = {
  /** A stored draft with the same `draftId` is replaced and keeps its id. */
  async upsert(draft: DraftStatusModel): Promise<void> {
    const manager = openManager()
    if (!manager) return log('Upsert skipped: DB not ready')
    await attempt('Upsert', undefined, async () => {
      await manager.addOrUpdateWithIndex(draft, 'draftId')
      log(`Upsert: ${draft.draftId}, status=${draft.status}`)
    })
  },

  async getByDraftId(draftId: string): Promise<DraftStatusModel | undefined> {
    return attempt('GetByDraftId', undefined, async () =>
      openManager()?.collection(DraftStatusModel).get({ draftId }),
    )
  },

  async deleteByDraftId(draftId: string): Promise<void> {
    const manager = openManager()
    if (!manager) return
    await attempt('Delete', undefined, async () => {
      await manager.change(DraftStatusModel, (drafts) => drafts.where({ draftId }).delete())
      log(`Delete: ${draftId}`)
    })
  },

  /** The signed-in user's drafts. */
  async getAll(): Promise<DraftStatusModel[]> {
    const manager = openManager()
    if (!manager) {
      log('GetAll skipped: DB not ready')
      return []
    }
    const userId = currentUserId()
    if (!userId) return []
    return attempt('GetAll', [], () => manager.collection(DraftStatusModel).where({ userId }).toArray())
  },

  /** How many of the signed-in user's drafts are still being generated. */
  getGeneratingCountSync(): number {
    const userId = currentUserId()
    if (!userId) return 0
    const drafts = openManager()?.rowsInMemory(DraftStatusModel) ?? []
    return drafts.filter((draft) => draft.userId === userId && draft.isGenerating).length
  },
}

function openManager(): DBManager | undefined {
  const manager = locator.maybeFind(DBManager)
  return manager?.isOpen ? manager : undefined
}

async function attempt<T>(what: string, otherwise: T, work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    log(`${what} error: ${error}`)
    return otherwise
  }
}

function log(text: string): void {
  console.debug(`📦 [DraftStatusDB] ${text}`)
}
