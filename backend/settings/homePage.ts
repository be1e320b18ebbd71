import { getPlanPictures } from '../../src/model/plan/planCalls'
import { getConversations } from '../../src/model/task/homeTaskCalls'
import { getDraftStatus } from '../../src/model/template/draftCalls'
import type { Backend } from '../Backend'
import { serve } from '../serve'

/** What the home page asks for beside the groups. Nobody has tasks, results from templates or plans here yet. */
export function homePageRoutes(backend: Backend): void {
  serve(backend, getConversations, () => [])
  /** A draft that is missing from the answer is unknown, and the app forgets it. */
  serve(backend, getDraftStatus, () => ({ success: true, data: {} }))
  serve(backend, getPlanPictures, () => ({ url: null, getplus: null }))
}
