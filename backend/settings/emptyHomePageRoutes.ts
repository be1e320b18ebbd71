import { getMembershipImages } from '../../src/model/plan/planEndpoints'
import { getHomePageTasks } from '../../src/model/task/homeTaskEndpoints'
import { getTemplateGenerationStatuses } from '../../src/model/template/draftEndpoints'
import type { Backend } from '../Backend'
import { serve } from '../serve'

/** Endpoints of the home page for which the demo back end has no data. */
export function emptyHomePageRoutes(backend: Backend): void {
  serve(backend, getHomePageTasks, () => [])
  /** The app deletes all drafts that are missing in the response. */
  serve(backend, getTemplateGenerationStatuses, () => ({ success: true, data: {} }))
  serve(backend, getMembershipImages, () => ({ url: null, getplus: null }))
}
