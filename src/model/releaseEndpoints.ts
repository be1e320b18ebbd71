import { endpoint, optional } from '../core/api/endpoint'
import { flag, recordOf, text } from '../core/json/Codec'

/** Checks for a newer version of the app. */
export const getUpdateInfo = endpoint(
  'GET',
  '/api/version/check',
  { current_version: optional(text) },
  recordOf({
    has_new_version: flag,
    force_update: flag,
    latest_version: recordOf({ version_name: text, download_url: text }),
  }),
)
