import { ask } from '../../core/api/ask'
import { findFirstText } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import { createOrder } from '../../model/plan/planEndpoints'
import { GlobalNetCache } from '../../user/plan/GlobalNetCache'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'

/** Creates an order in the back end and resolves to its id. Rejects with an error message for the user. */
export async function createPlanOrder(planId: string, price: string): Promise<string> {
  const country = GlobalNetCache.getCountryCode() || (await IAPStoreUtil.getCountryCode())
  const { data, body } = await ask(createOrder, {
    type: 'plan',
    plan_id: planId,
    country,
    currency: price,
  })
  if (!data?.order_id) {
    throw new Error(findFirstText(body, 'message') ?? S.current.networkConnectionFailedPleaseTryAgain)
  }
  return data.order_id
}
