import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { PlanInfoModel } from '../../model/plan/PlanInfoModel'

const key = 'UserRemaining'

/** The signed-in user's plan and credits, as the back end last told them. */
export const storedPlan = {
  saveUserRemaining: (json: string): void => locator.find(StorageService).storage.set(key, json),

  getUserRemaining: (): PlanInfoModel =>
    locator.find(StorageService).record(key, PlanInfoModel) ?? new PlanInfoModel(),
}
