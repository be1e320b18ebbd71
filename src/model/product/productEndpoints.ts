import { endpoint } from '../../core/api/endpoint'
import {
  flag,
  integer,
  isObject,
  listOf,
  recordOf,
  required,
  strictly,
  text,
  validationError,
} from '../../core/json/Codec'
import { groupId } from '../group/ids'
import { GroupImageLinkModel } from '../message/GroupChatPlayloadModel'
import { NewsData } from './NewsData'
import { ReportDetailModel } from './ReportDetailModel'

export const getReportContent = endpoint(
  'POST',
  '/api/group_chat/get_report_content_from_conv_id',
  { conversation_id: text },
  strictly(ReportDetailModel),
)

/** The pages of a slide deck, in order. Each is a complete HTML document with a width of 1280 pixels. */
export const getSlidePages = endpoint(
  'GET',
  '/api/ppt/ppt_list/:conversation_id',
  { conversation_id: text },
  recordOf({ message: required(listOf(recordOf({ code: text }))) }),
)

/** Returns the URL of the exported file in `message`. Has a long timeout, because the file is generated first. */
export const exportSlides = endpoint(
  'POST',
  '/api/report/export_ppt',
  { conversation_id: text, format: text },
  recordOf({ success: flag, message: text }),
  { timeout: 100_000 },
)

const images = listOf(GroupImageLinkModel)
/** Skips items that aren't objects, but rejects the whole list if an object is invalid. */
const Images: typeof images = {
  ...images,
  findError: (value, path) =>
    validationError(images, Array.isArray(value) ? value.filter(isObject) : value, path),
}

/** The file, cover and images of a slide deck. `mode` is 3 (`SearchType.aiSlides`). */
export const getFileUrl = endpoint(
  'POST',
  '/api/group_chat/get_file_url',
  { conversation_id: text, mode: integer },
  strictly(recordOf({ file_url: text, cover: text, imgs_url: Images })),
)

/** Returns the group in which the user can see a result that was shared by link. `mode` is "99". */
export const getOrCreateSharedProductGroup = endpoint(
  'POST',
  '/api/group_chat/artifact/record_share',
  { conversation_id: text, sharer_user_id: text, mode: text },
  recordOf({ data: recordOf({ group_id: groupId }) }),
)

export const getNewsDetail = endpoint(
  'GET',
  '/api/v1/news/detail',
  { news_id: text },
  recordOf({ data: strictly(NewsData) }),
)
