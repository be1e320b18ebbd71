import { missingInteger } from '../../core/json/missingInteger'
import { undefinedToNull } from '../../core/json/undefinedToNull'

/** A category of templates. Nothing writes these rows yet. */
export class TemplateCategory {
  id = missingInteger
  code?: string
  i18nCode?: string
  name?: string
  sortOrder?: number
  createdAt?: string
  updatedAt?: string

  constructor(values: Partial<TemplateCategory> = {}) {
    Object.assign(this, values)
  }

  toJson() {
    return undefinedToNull({
      code: this.code,
      i18n_code: this.i18nCode,
      name: this.name,
      sort_order: this.sortOrder,
      created_at: this.createdAt,
      updated_at: this.updatedAt,
    })
  }
}
