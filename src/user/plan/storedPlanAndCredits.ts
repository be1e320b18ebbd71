import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'

const storageKey = 'UserRemaining'

/** The signed-in user's plan and credits, as the back end last sent them. */
export const storedPlanAndCredits = {
  saveUserRemaining: (json: string): void => locator.find(StorageService).storage.set(storageKey, json),

  /** Undefined until the back end has sent them. */
  getIfKnown: (): PlanInfoModel | undefined =>
    locator.find(StorageService).readRecord(storageKey, PlanInfoModel),

  /** Defaults to the free plan if the plan is unknown. */
  getUserRemaining: (): PlanInfoModel => storedPlanAndCredits.getIfKnown() ?? new PlanInfoModel(),
}
