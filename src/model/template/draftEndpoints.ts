import { endpoint } from '../../core/api/endpoint'
import { flag, integer, listOf, mapOf, object, recordOf, strictly, text, time } from '../../core/json/Codec'

/** Reads an invalid time as undefined. */
const optionalTime = { ...time, findError: text.findError }

/** Generation status of template results, by draft id. Drafts that no longer exist are left out. */
export const getTemplateGenerationStatuses = endpoint(
  'POST',
  '/api/aigc/template/drafts/status',
  { draft_ids: listOf(text) },
  strictly(
    recordOf({
      success: flag,
      data: mapOf(recordOf({ status: integer, updated_at: optionalTime, output_params: object })),
    }),
  ),
)
