import { missingInteger } from '../../core/json/missingInteger'

/** A list of game ids under a code. Nothing writes these rows yet. */
export class FilterGameIds {
  id = missingInteger
  code?: string
  idList?: (string | null)[]

  constructor(values: Partial<FilterGameIds> = {}) {
    Object.assign(this, values)
  }
}
