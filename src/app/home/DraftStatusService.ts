import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { type Decoded, listOf, recordOf, text } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import { DraftStatusHelper } from '../../database/DraftStatusHelper'
import { DraftStatusModel } from '../../database/DraftStatusModel'
import { getDraftStatus } from '../../model/template/draftCalls'
import { within } from '../../platform/within'
import { GroupTaskLogic } from './GroupTaskLogic'

type DraftState = NonNullable<Decoded<typeof getDraftStatus.answer>['data']>[string]

const generating = 1
const completed = 2

const Output = recordOf({
  generated_images: listOf(recordOf({ result: recordOf({ thumbnail_uri: text, uri: text }) })),
  generated_videos: listOf(recordOf({ result: recordOf({ cover: text, first_frame: text }) })),
  game_id: text,
})

/** Finds out, once in each run of the app, what has become of the results that the user was waiting for. */
export class DraftStatusService {
  private syncStarted = false

  async syncOnAppStart(): Promise<void> {
    if (this.syncStarted) return
    this.syncStarted = true
    await within(10_000, locator.find(DBManager).initCompleter)

    const drafts = await DraftStatusHelper.getAll()
    for (const draft of drafts) {
      if (!draft.isGenerating) await DraftStatusHelper.deleteByDraftId(draft.draftId)
    }
    await this.syncDraftStatus(drafts.filter((draft) => draft.isGenerating).map(({ draftId }) => draftId))
  }

  async syncDraftStatus(draftIds: string[]): Promise<void> {
    if (draftIds.length === 0) return
    const { answer } = await ask(getDraftStatus, { draft_ids: draftIds })
    if (!answer?.success || !answer.data) return
    for (const [draftId, state] of Object.entries(answer.data)) await store(draftId, state)
    // The back end knows nothing of the others any more.
    const gone = draftIds.filter((draftId) => !Object.hasOwn(answer.data!, draftId))
    for (const draftId of gone) await DraftStatusHelper.deleteByDraftId(draftId)
    locator.maybeFind(GroupTaskLogic)?.showGeneratingDrafts(DraftStatusHelper.getGeneratingCountSync())
  }
}

async function store(draftId: string, state: DraftState): Promise<void> {
  const known = await DraftStatusHelper.getByDraftId(draftId)
  const userId = currentUserId()
  if (!known && !userId) return
  const draft = known ?? new DraftStatusModel({ draftId, userId })
  draft.status = state.status ?? generating
  draft.updatedAt = state.updated_at ?? (known && new Date())
  if (state.output_params) draft.outputParamsJson = JSON.stringify(state.output_params)
  const output = Output.read(state.output_params)
  if (output && draft.status === completed) {
    const { thumbnailUrl, originalUrl } = picturesIn(output)
    draft.thumbnailUrl = thumbnailUrl ?? draft.thumbnailUrl
    draft.originalUrl = originalUrl ?? draft.originalUrl
    draft.gameId = output.game_id ?? draft.gameId
  }
  await DraftStatusHelper.upsert(draft)
}

/** A film stands in where there is no small picture. */
function picturesIn(output: Decoded<typeof Output>): Pick<DraftStatusModel, 'thumbnailUrl' | 'originalUrl'> {
  const { generated_images: [image] = [], generated_videos: [film] = [] } = output
  const { thumbnail_uri: thumbnailUrl, uri: originalUrl } = image?.result ?? {}
  if (thumbnailUrl || !film) return { thumbnailUrl, originalUrl }
  const { cover, first_frame } = film.result ?? {}
  return { thumbnailUrl: cover ?? first_frame, originalUrl: cover }
}
