import { locator } from '../../core/ServiceLocator'
import { TemplateListItemModel } from '../../model/template/TemplateListItemModel'
import { DBManager } from '../DBManager'

export const TemplateModelHelper = {
  /** Up to ten stored templates, newest first. Empty while the database isn't open. */
  getLatestTemplatesSync(): TemplateListItemModel[] {
    const templates = locator.maybeFind(DBManager)?.rowsInMemory(TemplateListItemModel) ?? []
    return templates.slice(-10).reverse()
  },
}
