import { currentUserId } from '../../core/currentUserId'
import { eventBus } from '../../core/EventBus'
import { BuySuccessEvent } from '../../core/events/BuySuccessEvent'
import { showSuccessToast } from '../../core/feedback/toastUtil'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { S } from '../../l10n/S'
import { IAPStoreUtil } from './IAPStoreUtil'
import { verifyReceipt } from './verifyReceipt'

const retryInterval = 30_000
let retryTimer: ReturnType<typeof setTimeout> | undefined

/**
 * Completes purchases that the plan page couldn't, because the app was killed, the connection was lost or the payment
 * took a while.
 */
export async function completeUnfinishedPurchases(): Promise<void> {
  clearTimeout(retryTimer)
  // Signing out closes the plan page, which also calls this.
  if (!currentUserId()) return
  const store = await IAPStoreUtil.store()
  if (!store) return
  const ownedPurchases = await store.ownedPurchases().catch(() => undefined)
  let needsRetry = !ownedPurchases
  let isGranted = false
  for (const purchase of ownedPurchases ?? []) {
    if (purchase.status === 'pending') needsRetry = true
    if (purchase.status !== 'purchased' || !purchase.isUnfinished) continue
    // If the back end refuses the purchase now, it may confirm it at the next start, or when the user restores it.
    const isVerified = await verifyReceipt(purchase.receipt)
    if (isVerified === undefined) needsRetry = true
    if (!isVerified) continue
    isGranted = true
    await store.complete(purchase).catch(() => {})
  }
  if (needsRetry) retryTimer = setTimeout(() => void completeUnfinishedPurchases(), retryInterval)
  if (!isGranted) return
  showSuccessToast(S.current.subscriptionSuccessful)
  eventBus.fire(new BuySuccessEvent())
}

/** The plan page handles pending purchases itself while it's open. */
export const cancelPurchaseRetry = () => clearTimeout(retryTimer)

sessionLifecycle.onSignOut(cancelPurchaseRetry)
