import { unsetInteger } from '../../core/json/unsetInteger'

/** A list of game ids under a code. Nothing writes these rows yet. */
export class FilterGameIds {
  id = unsetInteger
  code?: string
  idList?: (string | null)[]

  constructor(values: Partial<FilterGameIds> = {}) {
    Object.assign(this, values)
  }
}
