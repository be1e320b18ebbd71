import { locator } from '../../core/ServiceLocator'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'
import { DBManager } from '../DBManager'

export const TemplateModelHelper = {
  /** At most ten stored templates, the newest first; none while the database is not open. */
  getLatestTemplatesSync(): TemplateListItemModel[] {
    const templates = locator.maybeFind(DBManager)?.rowsInMemory(TemplateListItemModel) ?? []
    return templates.slice(-10).reverse()
  },
}
