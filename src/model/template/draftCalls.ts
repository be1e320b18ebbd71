import { endpoint } from '../../core/api/endpoint'
import { flag, integer, listOf, mapOf, object, recordOf, strictly, text, time } from '../../core/json/Codec'

/** One that can't be read is as good as none. */
const optionalTime = { ...time, findFault: text.findFault }

/** What has become of results from templates, by draft; the back end leaves out those that it doesn't know any more. */
export const getDraftStatuses = endpoint(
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
