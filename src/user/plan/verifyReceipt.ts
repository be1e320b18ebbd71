import { ask } from '../../core/api/ask'
import { isRetryable } from '../../core/api/isRetryable'
import { isSuccessful } from '../../core/api/isSuccessful'
import { verifyPurchase } from '../../model/plan/planEndpoints'
import type { Receipt } from '../../platform/store/AppStore'
import { GlobalNetCache } from './GlobalNetCache'

/**
 * Returns true if the back end has confirmed the purchase with the store, which activates the plan. Undefined if the
 * outcome is unknown. Idempotent.
 */
export async function verifyReceipt(receipt: Receipt): Promise<boolean | undefined> {
  const response = await ask(verifyPurchase, {
    ...receiptToWire(receipt),
    country_code: GlobalNetCache.getCountryCode(),
    zorvi_order_id: receipt.accountId ?? null,
  })
  return isRetryable(response) ? undefined : isSuccessful(response)
}

/** Converts a receipt to the back end's format. */
export const receiptToWire = ({ purchaseToken, productId, orderId }: Receipt) => ({
  purchase_token: purchaseToken,
  product_id: productId,
  order_id: orderId ?? null,
  purchase_type: 'subscription',
})
