import { unset } from '../../core/json/unset'

/** A list of game ids under a code. Nothing writes these rows yet. */
export class FilterGameIds {
  id = unset
  code?: string
  idList?: (string | null)[]

  constructor(values: Partial<FilterGameIds> = {}) {
    Object.assign(this, values)
  }
}
