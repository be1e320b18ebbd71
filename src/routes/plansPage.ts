import { page } from '../core/navigator/page'
import { cancelPurchaseRetry, completeUnfinishedPurchases } from '../user/plan/completeUnfinishedPurchases'

export interface SubscribeMemberProps {
  onPurchaseDelivered?: () => void
}

const memberPage = page<SubscribeMemberProps>(
  '/SubscribeMemberPage',
  async () => (await import('../membership/plans/SubscribeMemberPage')).SubscribeMemberPage,
  { slidesUp: true },
)

/** The page where users compare and buy plans. */
export const plansPage = {
  /** Resolves to true if the store delivered a purchase, however the page was closed afterwards. */
  async open(): Promise<boolean> {
    let isDelivered = false
    cancelPurchaseRetry()
    await memberPage.open({
      onPurchaseDelivered: () => {
        isDelivered = true
      },
    })
    void completeUnfinishedPurchases()
    return isDelivered
  },
}
