/*
 * Brings the drafts stored on this device in line with the back end. The sync first deletes drafts
 * that are no longer generating, then requests the states of the rest, saves them one by one and
 * deletes those missing from the answer. Finally it passes the number of generating drafts to
 * `GroupTaskLogic`.
 */
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { type Decoded, listOf, recordOf, text } from '../../core/json/Codec'
import { locator } from '../../core/ServiceLocator'
import { DBManager } from '../../database/DBManager'
import { DraftStatusHelper } from '../../database/DraftStatusHelper'
import { DraftStatusModel } from '../../database/DraftStatusModel'
import { getTemplateGenerationStatuses } from '../../model/template/draftEndpoints'
import { withTimeout } from '../../platform/withTimeout'
import { GroupTaskLogic } from './GroupTaskLogic'

type DraftState = NonNullable<Decoded<typeof getTemplateGenerationStatuses.response>['data']>[string]

const databaseTimeout = 10_000
const generatingStatus = 1
const completedStatus = 2

/**
 * Describes just the parts of the output that are copied into a draft. The full output is kept as
 * JSON.
 */
const DraftOutput = recordOf({
  generated_images: listOf(recordOf({ result: recordOf({ thumbnail_uri: text, uri: text }) })),
  generated_videos: listOf(recordOf({ result: recordOf({ cover: text, first_frame: text }) })),
  game_id: text,
})

/** Updates the status of the user's drafts (images, videos and games being generated), once per start of the app. */
export class DraftStatusService {
  /**
   * Set before the first `await`, so a second call returns at once even while the first is
   * running. It isn't reset after a failure.
   */
  private syncStarted = false

  /** Deletes finished drafts and updates the others. */
  async syncOnAppStart(): Promise<void> {
    if (this.syncStarted) return
    this.syncStarted = true
    // The drafts are read from the database, so its initialization has to come first. The wait is
    // limited to 10 s.
    await withTimeout(databaseTimeout, locator.find(DBManager).initCompleter)

    const drafts = await DraftStatusHelper.getAll()
    for (const draft of drafts) {
      if (!draft.isGenerating) await DraftStatusHelper.deleteByDraftId(draft.draftId)
    }
    await this.syncDraftStatus(drafts.filter((draft) => draft.isGenerating).map(({ draftId }) => draftId))
  }

  async syncDraftStatus(draftIds: string[]): Promise<void> {
    if (draftIds.length === 0) return
    const { data } = await ask(getTemplateGenerationStatuses, { draft_ids: draftIds })
    // A failed request must not look like an answer without drafts, or every draft would be
    // deleted below. Returning here leaves them all as they are.
    const states = data?.success ? data.data : undefined
    if (!states) return
    for (const [draftId, state] of Object.entries(states)) await saveDraftStatus(draftId, state)
    // Delete the drafts that the back end no longer knows.
    const unknownDraftIds = draftIds.filter((draftId) => !Object.hasOwn(states, draftId))
    for (const draftId of unknownDraftIds) await DraftStatusHelper.deleteByDraftId(draftId)
    // Counted after the updates and deletions, so that finished drafts no longer count.
    // `GroupTaskLogic` may be gone, because signing out removes it.
    locator.maybeFind(GroupTaskLogic)?.setGeneratingDraftCount(DraftStatusHelper.getGeneratingCountSync())
  }
}

async function saveDraftStatus(draftId: string, state: DraftState): Promise<void> {
  const storedDraft = await DraftStatusHelper.getByDraftId(draftId)
  const userId = currentUserId()
  // A new draft needs an owner. A stored one already exists and is updated even without a current
  // user.
  if (!storedDraft && !userId) return
  const draft = storedDraft ?? new DraftStatusModel({ draftId, userId })
  draft.status = state.status ?? generatingStatus
  // Without a time from the back end, a stored draft gets the current time and a new one gets
  // none.
  draft.updatedAt = state.updated_at ?? (storedDraft && new Date())
  if (state.output_params) draft.outputParamsJson = JSON.stringify(state.output_params)
  const output = DraftOutput.read(state.output_params)
  if (output && draft.status === completedStatus) {
    const { thumbnailUrl, originalUrl } = imageUrlsFrom(output)
    // A URL missing from the output doesn't erase the stored one.
    draft.thumbnailUrl = thumbnailUrl ?? draft.thumbnailUrl
    draft.originalUrl = originalUrl ?? draft.originalUrl
    draft.gameId = output.game_id ?? draft.gameId
  }
  await DraftStatusHelper.upsert(draft)
}

/** Falls back to the cover of a video if there is no image thumbnail. */
function imageUrlsFrom(
  output: Decoded<typeof DraftOutput>,
): Pick<DraftStatusModel, 'thumbnailUrl' | 'originalUrl'> {
  // Only the first image and the first video count. The defaults make a missing list behave like
  // an empty one.
  const { generated_images: [image] = [], generated_videos: [video] = [] } = output
  const { thumbnail_uri: thumbnailUrl, uri: originalUrl } = image?.result ?? {}
  if (thumbnailUrl || !video) return { thumbnailUrl, originalUrl }
  const { cover, first_frame } = video.result ?? {}
  // A video with only `first_frame` gives a thumbnail but no original URL, so the draft keeps the
  // one it had.
  return { thumbnailUrl: cover ?? first_frame, originalUrl: cover }
}
