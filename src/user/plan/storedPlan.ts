import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'

const storageKey = 'UserRemaining'

/** The signed-in user's plan and credits, as the back end last told them. */
export const storedPlan = {
  saveUserRemaining: (json: string): void => locator.find(StorageService).storage.set(storageKey, json),

  /** Undefined while the back end has told nothing yet. */
  getIfKnown: (): PlanInfoModel | undefined =>
    locator.find(StorageService).readRecord(storageKey, PlanInfoModel),

  /** Whose plan isn't known is taken for somebody without one. */
  getUserRemaining: (): PlanInfoModel => storedPlan.getIfKnown() ?? new PlanInfoModel(),
}
