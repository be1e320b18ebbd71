import { call } from '../../core/api/call'
import { integer, listOf, recordOf, strictly, text } from '../../core/json/Codec'

/** The picture behind the membership page, and the badge of each plan. */
export const getPlanPictures = call(
  'GET',
  '/api/membership/image/background',
  {},
  strictly(recordOf({ url: text, getplus: listOf(recordOf({ url: text, level: integer })) })),
)
