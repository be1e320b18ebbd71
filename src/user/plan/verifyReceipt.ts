import { ask } from '../../core/api/ask'
import { isFinalResponse } from '../../core/api/isFinalResponse'
import { isSuccessful } from '../../core/api/isSuccessful'
import { verifyPurchase } from '../../model/plan/planCalls'
import type { Receipt } from '../../platform/store/AppStore'
import { GlobalNetCache } from './GlobalNetCache'

/**
 * True when the back end has confirmed the purchase with the store: the plan has begun then. Undefined when it couldn't
 * say. Twice does no harm.
 */
export async function verifyReceipt(receipt: Receipt): Promise<boolean | undefined> {
  const reply = await ask(verifyPurchase, {
    ...receiptToWire(receipt),
    country_code: GlobalNetCache.getCountryCode(),
    zorvi_order_id: receipt.accountId ?? null,
  })
  return isFinalResponse(reply) ? isSuccessful(reply) : undefined
}

/** A purchase as the back end reads it. */
export const receiptToWire = ({ purchaseToken, productId, orderId }: Receipt) => ({
  purchase_token: purchaseToken,
  product_id: productId,
  order_id: orderId ?? null,
  purchase_type: 'subscription',
})
