import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { eventBus } from '../../core/EventBus'
import { BuySuccessEvent } from '../../core/events/BuySuccessEvent'
import { progressPopup } from '../../core/feedback/progressPopup'
import { showFailToast, showInfoToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { restorePurchases } from '../../model/plan/planEndpoints'
import type { SubscriptionPlan } from '../../model/plan/SubscriptionPlan'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type {
  AppStore,
  OwnedPurchase,
  Receipt,
  Replacement,
  StorePurchase,
} from '../../platform/store/AppStore'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { storedPlanAndCredits } from '../../user/plan/storedPlanAndCredits'
import { receiptToWire, verifyReceipt } from '../../user/plan/verifyReceipt'
import { createPlanOrder } from './createPlanOrder'
import { analyticsBillingCycle } from './priceTexts'
import type { SubscribeMemberLogic } from './SubscribeMemberLogic'

const pendingOverlayTimeout = 15_000

/** Apps in which a plan may have been bought. It has to be changed in the same app, or the user would pay twice. */
const otherApps: Record<string, string> = { zorvi: 'Zorvi', dunu: 'Dunu' }
const otherPlatforms: Record<string, string> = { ios: 'IOS', web: 'Web' }

/**
 * Buys and restores subscriptions. The back end verifies every purchase that the store reports, and only the back end
 * grants plans.
 */
export class PurchaseFlow {
  private stopListening: (() => void) | undefined
  private isDisposed = false
  private purchaseQueue: Promise<void> = Promise.resolve()
  private readonly verifiedTokens = new Set<string>()
  private hideLoadingTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly logic: SubscribeMemberLogic,
    private readonly onPurchaseDelivered: () => void,
  ) {}

  /**
   * Handles purchases from now on, including unfinished ones from earlier sessions. Resolves to undefined if the store
   * isn't available yet: call this again later.
   */
  async connectToStore(): Promise<AppStore | undefined> {
    const store = await IAPStoreUtil.store()
    if (store && !this.isDisposed)
      this.stopListening ??= store.onPurchasesChanged((purchases) => this.enqueuePurchases(store, purchases))
    return store
  }

  dispose(): void {
    this.isDisposed = true
    clearTimeout(this.hideLoadingTimer)
    progressPopup.dismiss()
    this.stopListening?.()
  }

  /** Buys the selected plan, unless the user has already paid for one that the back end hasn't granted yet. */
  async handleUpgrade(): Promise<void> {
    const { canUpgrade, selectedOffer, selectedPlan } = this.logic
    if (!canUpgrade || warnIfBoughtElsewhere(storedPlanAndCredits.getUserRemaining())) return
    if (!selectedPlan) return showFailToast('No plan available')
    const store = await this.connectToStore()
    if (!selectedOffer || !store) return showFailToast(S.current.networkConnectionFailedPleaseTryAgain)

    progressPopup.show()
    try {
      const { product } = selectedOffer
      const owned = await listOwnedPurchases(store)
      if (this.isDisposed) return
      const unfulfilled = owned.filter((purchase) => this.isUnfulfilled(purchase))
      if (unfulfilled.length) {
        // Finish these purchases instead of buying another plan, because the user may already have paid for this one.
        progressPopup.dismiss()
        return this.enqueuePurchases(store, unfulfilled)
      }
      const active = owned.find((purchase) => isPaid(purchase) && purchase.isAutoRenewing)
      this.logic.trackingPoint(AnalyticEvent.subscribeUpgradeCheck, {
        plan_type: selectedPlan.name,
        billing_cycle: analyticsBillingCycle(product),
        price: product.price,
        currency: product.currencyCode,
      })
      const accountId =
        active?.receipt.accountId || (await createPlanOrder(selectedPlan.id ?? '', product.price))
      if (this.isDisposed) return
      await store.buy(product, accountId, active && this.replacementFor(active, selectedPlan))
      // The loading indicator stays until the store reports the result.
    } catch (error) {
      if (this.isDisposed) return
      progressPopup.dismiss()
      showFailToast((error as Error).message)
    }
  }

  /**
   * Verifies each paid purchase like a new one, so that none stays incomplete. Also sends all of them in one request,
   * whose response tells whether restoring worked.
   */
  async restore(): Promise<void> {
    this.logic.trackingPoint(AnalyticEvent.subscribeRestore)
    progressPopup.show()
    try {
      const store = await this.connectToStore()
      const owned = ((await store?.ownedPurchases()) ?? []).filter(isPaid)
      if (!store || !owned.length) return showFailToast(S.current.noActiveSubscriptionFoundForYourAccount)
      inAppLogUtil.logInfo(`Purchases to restore: ${owned.length}`)
      this.enqueuePurchases(
        store,
        owned.map((purchase) => ({ ...purchase, status: 'restored' })),
      )
      const purchases = owned.map(({ receipt }) => receiptToWire(receipt))
      const isRestored = isSuccessful(await ask(restorePurchases, { purchases }))
      if (isRestored) showSuccessToast(S.current.subscriptionRestoredSuccessfully)
      else showFailToast(S.current.restoreFailedPleaseCheckYourConnectionAndTryAgain)
    } catch (error) {
      inAppLogUtil.logError(`Restoring purchases failed: ${error}`)
      showFailToast(S.current.restoreFailedPleaseCheckYourConnectionAndTryAgain)
    } finally {
      this.hideLoading()
    }
  }

  /** Handles purchases one at a time, even if the store reports more of them meanwhile. */
  private enqueuePurchases(store: AppStore, purchases: readonly StorePurchase[]): void {
    for (const purchase of purchases) {
      this.purchaseQueue = this.purchaseQueue
        .then(() => this.handlePurchase(store, purchase))
        .catch((error) => reportError(error))
    }
  }

  /** Has the back end verify a purchase that was paid, and then completes it, so that the store stops reporting it. */
  private async handlePurchase(store: AppStore, purchase: StorePurchase): Promise<void> {
    const { status, productId, receipt, isUnfinished } = purchase
    let isSettled = true
    clearTimeout(this.hideLoadingTimer)
    if (status === 'pending') {
      this.showLoading(S.current.pending)
      // Unblock the page, because some payments take days. The store reports the result later.
      this.hideLoadingTimer = setTimeout(() => this.hideLoading(), pendingOverlayTimeout)
    } else if (!receipt || !isPaid(purchase)) this.hideLoading()
    else if (status === 'restored' || !this.verifiedTokens.has(receipt.purchaseToken)) {
      inAppLogUtil.logInfo(`The store reported a purchase: ${productId} ${status}`)
      isSettled = await this.verifyAndActivate(purchase, receipt)
    }
    // Purchases that aren't completed are handled again when the page closes and when the app starts.
    if (isUnfinished && isSettled) await store.complete(purchase).catch(() => {})
    await this.logic.refreshCanUpgrade()
  }

  /** False if the back end hasn't verified the purchase, so the user has paid, but doesn't have the plan yet. */
  private async verifyAndActivate({ status }: StorePurchase, receipt: Receipt): Promise<boolean> {
    this.onPurchaseDelivered()
    this.showLoading()
    const isVerified = (await verifyReceipt(receipt)) === true
    if (isVerified) {
      this.verifiedTokens.add(receipt.purchaseToken)
      if (status === 'restored') this.logic.trackingPoint(AnalyticEvent.restoreSubscribe)
      else trackPurchase(receipt)
      await this.logic.loadSubscriptionData()
    }
    this.hideLoading()
    if (isVerified) showSuccessToast(S.current.subscriptionSuccessful)
    else showFailToast(S.current.networkErrorPleaseRestoreYourSubscription)
    eventBus.fire(new BuySuccessEvent())
    return isVerified
  }

  /** Does nothing after the page was closed, because the indicator would cover another page. */
  private showLoading(text?: string): void {
    if (!this.isDisposed) progressPopup.show(text)
  }

  private hideLoading(): void {
    if (!this.isDisposed) progressPopup.dismiss()
  }

  /** The user has paid or started to pay, but doesn't have the plan yet. */
  private isUnfulfilled({ status, isUnfinished, receipt }: OwnedPurchase): boolean {
    return status === 'pending' || (isUnfinished && !this.verifiedTokens.has(receipt.purchaseToken))
  }

  /**
   * Decides how the new plan replaces the current one. Undefined if level and duration are the same: the new plan is
   * then bought in addition. A plan that is no longer sold is always replaced, or the user would keep paying for both.
   */
  private replacementFor(purchase: OwnedPurchase, newPlan: SubscriptionPlan): Replacement | undefined {
    const plans = this.logic.catalog?.plans ?? []
    const active = plans.find(({ androidProductId }) => androidProductId === purchase.productId)
    const levelDifference = (newPlan.levels ?? 1) - (active?.levels ?? 1)
    const durationDifference = (newPlan.duration ?? 1) - (active?.duration ?? 1)
    const difference = levelDifference || durationDifference
    if (!difference && active) return undefined
    return { purchase, mode: difference > 0 ? 'CHARGE_PRORATED_PRICE' : 'DEFERRED' }
  }
}

const isPaid = ({ status }: StorePurchase) => status === 'purchased' || status === 'restored'

/** Rejects with an error message for the user. Without this list, they might pay twice. */
async function listOwnedPurchases(store: AppStore): Promise<OwnedPurchase[]> {
  try {
    return await store.ownedPurchases()
  } catch (error) {
    inAppLogUtil.logError(`The store failed to list the owned purchases: ${error}`)
    throw new Error(S.current.networkConnectionFailedPleaseTryAgain)
  }
}

/** If the plan was bought in another app or on another platform, tells the user to change it there and returns true. */
function warnIfBoughtElsewhere({
  purchased_app_id: appId,
  purchased_platform: platform,
}: PlanInfoModel): boolean {
  const [appName, platformName] = [otherApps[appId], otherPlatforms[platform]]
  if (appName) {
    showInfoToast(
      S.current.weDetectedThatYourSubscriptionWasPurchasedThroughZorviToAvoidAnyIssuesPleaseUpgradeThere(
        appName,
      ),
    )
  } else if (platformName) {
    showInfoToast(
      S.current.yourSubscriptionWasPurchasedViaIOSPleaseContinueOnThatPlatformToAvoidConflicts(platformName),
    )
  }
  return Boolean(appName ?? platformName)
}

function trackPurchase({ productId, orderId = '', accountId = '' }: Receipt): void {
  const params = { PID: productId, type: 'subscription', OID: orderId, AOID: accountId }
  locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.subscribeSuccess, params)
}
