import { ask } from '../../core/api/ask'
import { isAnswered } from '../../core/api/isAnswered'
import { isDone } from '../../core/api/isDone'
import { verifyPurchase } from '../../model/plan/planCalls'
import type { Receipt } from '../../platform/store/AppStore'
import { GlobalNetCache } from './GlobalNetCache'

/**
 * True when the back end has confirmed the purchase with the store: the plan has begun then. Undefined when it couldn't
 * say. Twice does no harm.
 */
export async function verify(receipt: Receipt): Promise<boolean | undefined> {
  const reply = await ask(verifyPurchase, {
    ...receiptFields(receipt),
    country_code: GlobalNetCache.getCountryCode(),
    zorvi_order_id: receipt.accountId ?? null,
  })
  return isAnswered(reply) ? isDone(reply) : undefined
}

/** A purchase as the back end reads it. */
export const receiptFields = ({ purchaseToken, productId, orderId }: Receipt) => ({
  purchase_token: purchaseToken,
  product_id: productId,
  order_id: orderId ?? null,
  purchase_type: 'subscription',
})
