import { missingInteger } from '../core/json/missingInteger'

/** A slide deck as it was last shown. */
export class PPTPageData {
  id = missingInteger
  /** Id of the conversation in which the deck was created. */
  pptId = ''
  /** HTML of all pages, as a JSON array of strings. */
  pageHtml?: string
  /** Measured page sizes as JSON: `{"0":{"width":1280,"height":720}}` */
  pageSizeJson?: string
  totalPage?: number
  createdAt?: Date
  updatedAt?: Date

  constructor(values: Partial<PPTPageData> = {}) {
    Object.assign(this, values)
  }
}
