import { currentUserId } from '../../core/currentUserId'
import { eventBus } from '../../core/EventBus'
import { BuySuccessEvent } from '../../core/events/BuySuccessEvent'
import { showSuccessToast } from '../../core/feedback/toastUtil'
import { session } from '../../core/Session'
import { S } from '../../l10n/S'
import { IAPStoreUtil } from './IAPStoreUtil'
import { verifyReceipt } from './verifyReceipt'

const retryInterval = 30_000
let retryTimer: ReturnType<typeof setTimeout> | undefined

/**
 * Brings what was paid for to the user when the plan page couldn't: the app was killed in between, the connection was
 * lost, or the payment took its time.
 */
export async function completePendingPurchases(): Promise<void> {
  clearTimeout(retryTimer)
  // The plan page closes with a sign-out, too.
  if (!currentUserId()) return
  const store = await IAPStoreUtil.store()
  if (!store) return
  const owned = await store.ownedPurchases().catch(() => undefined)
  let [isWaiting, isGranted] = [!owned, false]
  for (const purchase of owned ?? []) {
    if (purchase.status === 'pending') isWaiting = true
    if (purchase.status !== 'purchased' || !purchase.isUnfinished) continue
    // What the back end refuses now it may confirm at the next start, or when the user restores it.
    const isVerified = await verifyReceipt(purchase.receipt)
    if (isVerified === undefined) isWaiting = true
    if (!isVerified) continue
    isGranted = true
    await store.complete(purchase).catch(() => {})
  }
  if (isWaiting) retryTimer = setTimeout(() => void completePendingPurchases(), retryInterval)
  if (!isGranted) return
  showSuccessToast(S.current.subscriptionSuccessful)
  eventBus.fire(new BuySuccessEvent())
}

/** The plan page does it while it is open. */
export const cancelPurchaseRetry = () => clearTimeout(retryTimer)

session.onSignOut(cancelPurchaseRetry)
