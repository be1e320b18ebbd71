/*
 * Reads and writes drafts through the `DBManager` in the locator, which is looked up on each call,
 * so nothing here goes stale when the database opens or closes. Database operations run inside
 * `tryOrDefault`, which turns a failure into a default value. The count is synchronous because it
 * uses the rows that `DBManager` keeps in memory and reloads after each transaction.
 */
import { currentUserId } from '../core/currentUserId'
import { locator } from '../core/ServiceLocator'
import { DBManager } from './DBManager'
import { DraftStatusModel } from './DraftStatusModel'

/** Never throws: without a database there are no drafts, and errors are logged to the console. */
export const DraftStatusHelper = {
  /** Replaces the stored draft with the same `draftId` and keeps its row id. */
  async upsert(draft: DraftStatusModel): Promise<void> {
    const manager = managerIfOpen()
    if (!manager) return log('Upsert skipped: DB not ready')
    await tryOrDefault('Upsert', undefined, async () => {
      await manager.addOrUpdateWithIndex(draft, 'draftId')
      log(`Upsert: ${draft.draftId}, status=${draft.status}`)
    })
  },

  async getByDraftId(draftId: string): Promise<DraftStatusModel | undefined> {
    return tryOrDefault('GetByDraftId', undefined, async () =>
      managerIfOpen()?.collection(DraftStatusModel).get({ draftId }),
    )
  },

  async deleteByDraftId(draftId: string): Promise<void> {
    const manager = managerIfOpen()
    if (!manager) return
    await tryOrDefault('Delete', undefined, async () => {
      // Deleting through `transaction` also reloads the rows in memory. A delete on the table
      // itself would leave the generating count outdated.
      await manager.transaction(DraftStatusModel, (drafts) => drafts.where({ draftId }).delete())
      log(`Delete: ${draftId}`)
    })
  },

  /** The signed-in user's drafts. */
  async getAll(): Promise<DraftStatusModel[]> {
    const manager = managerIfOpen()
    if (!manager) {
      log('GetAll skipped: DB not ready')
      return []
    }
    const userId = currentUserId()
    if (!userId) return []
    return tryOrDefault('GetAll', [], () => manager.collection(DraftStatusModel).where({ userId }).toArray())
  },

  /** How many of the signed-in user's drafts are still being generated. */
  getGeneratingCountSync(): number {
    const userId = currentUserId()
    if (!userId) return 0
    // The rows in memory belong to all accounts on this phone, so the filter has to check the user
    // too.
    const drafts = managerIfOpen()?.rowsInMemory(DraftStatusModel) ?? []
    return drafts.filter((draft) => draft.userId === userId && draft.isGenerating).length
  },
}

/**
 * Treats a closed database like a missing one, so callers need only one check.
 */
function managerIfOpen(): DBManager | undefined {
  const manager = locator.maybeFind(DBManager)
  return manager?.isOpen ? manager : undefined
}

async function tryOrDefault<T>(operation: string, defaultValue: T, work: () => Promise<T>): Promise<T> {
  try {
    // The `await` is needed: if the promise were returned directly, its rejection would bypass the
    // `catch`.
    return await work()
  } catch (error) {
    log(`${operation} error: ${error}`)
    return defaultValue
  }
}

function log(text: string): void {
  console.debug(`📦 [DraftStatusDB] ${text}`)
}
