import { call } from '../../core/api/call'
import { flag, integer, listOf, mapOf, object, recordOf, strictly, text, time } from '../../core/json/Codec'

/** One that can't be read is as good as none. */
const timeOrNone = { ...time, findFault: text.findFault }

/** What has become of results from templates, by draft; the back end leaves out those that it doesn't know any more. */
export const getDraftStatus = call(
  'POST',
  '/api/aigc/template/drafts/status',
  { draft_ids: listOf(text) },
  strictly(
    recordOf({
      success: flag,
      data: mapOf(recordOf({ status: integer, updated_at: timeOrNone, output_params: object })),
    }),
  ),
)
