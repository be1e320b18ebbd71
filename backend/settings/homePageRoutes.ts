import { getPlanImages } from '../../src/model/plan/planCalls'
import { getAssistantConversations } from '../../src/model/task/homeTaskCalls'
import { getDraftStatuses } from '../../src/model/template/draftCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'

/** What the home page asks for beside the groups. Nobody has tasks, results from templates or plans here yet. */
export function homePageRoutes(backend: Backend): void {
  serve(backend, getAssistantConversations, () => [])
  /** A draft that is missing from the answer is unknown, and the app forgets it. */
  serve(backend, getDraftStatuses, () => ({ success: true, data: {} }))
  serve(backend, getPlanImages, () => ({ url: null, getplus: null }))
}
