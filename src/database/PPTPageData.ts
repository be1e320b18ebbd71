import { unsetInteger } from '../core/json/unsetInteger'

/** A slide deck as it was last shown. */
export class PPTPageData {
  id = unsetInteger
  /** The id of the conversation that made the deck. */
  pptId = ''
  /** The documents of all pages, as a JSON list of texts. */
  pageHtml?: string
  /** The measured pages as JSON text: `{"0":{"width":1280,"height":720}}`. */
  pageSizeJson?: string
  totalPage?: number
  createdAt?: Date
  updatedAt?: Date

  constructor(values: Partial<PPTPageData> = {}) {
    Object.assign(this, values)
  }
}
