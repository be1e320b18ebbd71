import { getMembershipImages } from '../../src/model/plan/planCalls'
import { getAssistantConversations } from '../../src/model/task/homeTaskCalls'
import { getTemplateDraftStatuses } from '../../src/model/template/draftCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'

/** Endpoints of the home page for which the demo back end has no data. */
export function emptyHomePageRoutes(backend: Backend): void {
  serve(backend, getAssistantConversations, () => [])
  /** The app deletes all drafts that are missing in the response. */
  serve(backend, getTemplateDraftStatuses, () => ({ success: true, data: {} }))
  serve(backend, getMembershipImages, () => ({ url: null, getplus: null }))
}
