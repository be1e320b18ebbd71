import { page } from '../core/navigator/page'
import { cancelPurchaseRetry, completePendingPurchases } from '../user/plan/completePendingPurchases'

/** What the opened page tells while it is open. */
export interface SubscribeMemberProps {
  onPurchaseHandled?: () => void
}

const memberPage = page<SubscribeMemberProps>(
  '/SubscribeMemberPage',
  async () => (await import('../membership/plans/SubscribeMemberPage')).SubscribeMemberPage,
  { slidesUp: true },
)

/** Where plans are compared and bought. */
export const subscribeMemberPage = {
  /** True when the store has delivered a purchase, whichever way the page was left afterwards. */
  async open(): Promise<boolean> {
    let isHandled = false
    cancelPurchaseRetry()
    await memberPage.open({
      onPurchaseHandled: () => {
        isHandled = true
      },
    })
    void completePendingPurchases()
    return isHandled
  },
}
