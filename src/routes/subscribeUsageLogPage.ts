import { page } from '../core/navigator/page'
import type { PlanInfoModel } from '../model/plan/PlanInfoModel'

/** What the credits were spent on, and where they came from. */
export const subscribeUsageLogPage = page<{ planInfo: PlanInfoModel }>(
  '/SubscribeUsageLogPage',
  async () => (await import('../membership/credits/SubscribeUsageLogPage')).SubscribeUsageLogPage,
)
