import { ApiProvider } from '../../core/ApiProvider'
import { currentUserId } from '../../core/currentUserId'
import { JsonFields } from '../../core/json/JsonFields'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import { DraftStatusHelper } from '../../database/DraftStatusHelper'
import { DraftStatusModel } from '../../database/DraftStatusModel'
import { GroupTaskLogic } from './GroupTaskLogic'

const generating = 1
const completed = 2

/** Finds out, once in each run of the app, what has become of the results that the user was waiting for. */
export class DraftStatusService {
  private syncStarted = false

  async syncOnAppStart(): Promise<void> {
    if (this.syncStarted) return
    this.syncStarted = true
    const tooLong = new Promise((resolve) => setTimeout(resolve, 10_000))
    await Promise.race([locator.find(DBManager).initCompleter, tooLong])

    const drafts = await DraftStatusHelper.getAll()
    for (const draft of drafts) {
      if (!draft.isGenerating) await DraftStatusHelper.deleteByDraftId(draft.draftId)
    }
    await this.syncDraftStatus(drafts.filter((draft) => draft.isGenerating).map(({ draftId }) => draftId))
  }

  async syncDraftStatus(draftIds: string[]): Promise<void> {
    if (draftIds.length === 0) return
    const { status, body } = await locator
      .find(ApiProvider)
      .post('/api/aigc/template/drafts/status', { draft_ids: draftIds })
    if (status !== 200 || body?.success !== true || !body.data) return
    try {
      const states = new JsonFields(body).object('data')!
      for (const [draftId, state] of Object.entries(states)) await store(draftId, new JsonFields(state))
      // The back end knows nothing of the others any more.
      const gone = draftIds.filter((draftId) => !Object.hasOwn(states, draftId))
      for (const draftId of gone) await DraftStatusHelper.deleteByDraftId(draftId)
    } catch (error) {
      console.debug(`📋 [DraftStatusService] syncDraftStatus error: ${error}`)
      return
    }
    locator.maybeFind(GroupTaskLogic)?.showGeneratingDrafts(DraftStatusHelper.getGeneratingCountSync())
  }
}

async function store(draftId: string, state: JsonFields): Promise<void> {
  const known = await DraftStatusHelper.getByDraftId(draftId)
  const userId = currentUserId()
  if (!known && !userId) return
  const draft = known ?? new DraftStatusModel({ draftId, userId })
  draft.status = state.integer('status') ?? generating
  draft.updatedAt = dateIn(state.text('updated_at')) ?? (known && new Date())
  const output = state.object('output_params')
  if (output) draft.outputParamsJson = JSON.stringify(output)
  if (output && draft.status === completed) {
    const { thumbnailUrl, originalUrl } = picturesIn(new JsonFields(output))
    draft.thumbnailUrl = thumbnailUrl ?? draft.thumbnailUrl
    draft.originalUrl = originalUrl ?? draft.originalUrl
    draft.gameId = new JsonFields(output).text('game_id') ?? draft.gameId
  }
  await DraftStatusHelper.upsert(draft)
}

/** A film stands in where there is no small picture. */
function picturesIn(output: JsonFields): Pick<DraftStatusModel, 'thumbnailUrl' | 'originalUrl'> {
  const image = firstResult(output, 'generated_images')
  const [thumbnailUrl, originalUrl] = [image?.text('thumbnail_uri'), image?.text('uri')]
  if (thumbnailUrl || !output.list('generated_videos')?.length) return { thumbnailUrl, originalUrl }
  const film = firstResult(output, 'generated_videos')
  return { thumbnailUrl: film?.text('cover') ?? film?.text('first_frame'), originalUrl: film?.text('cover') }
}

function firstResult(output: JsonFields, key: string): JsonFields | undefined {
  const [first] = output.list(key) ?? []
  const result = first ? new JsonFields(first).object('result') : undefined
  return result && new JsonFields(result)
}

function dateIn(text = ''): Date | undefined {
  const date = new Date(text)
  return Number.isNaN(date.getTime()) ? undefined : date
}
