import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { eventBus } from '../../core/EventBus'
import { BuySuccessEvent } from '../../core/events/BuySuccessEvent'
import { loadingIndicator } from '../../core/feedback/loadingIndicator'
import { showFailToast, showInfoToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { restorePurchases } from '../../model/plan/planCalls'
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
import { storedPlan } from '../../user/plan/storedPlan'
import { receiptToWire, verifyReceipt } from '../../user/plan/verifyReceipt'
import { createPlanOrder } from './createPlanOrder'
import { billingCycle } from './priceTexts'
import type { SubscribeMemberLogic } from './SubscribeMemberLogic'

const pendingOverlayTimeout = 15_000

/** Where else a plan may have been bought. It has to be changed there, or it would be paid twice. */
const otherApps: Record<string, string> = { zorvi: 'Zorvi', dunu: 'Dunu' }
const otherPlatforms: Record<string, string> = { ios: 'IOS', web: 'Web' }

/**
 * Buying and restoring, from the order with the back end to the store's last word. Whatever the store delivers is
 * shown to the back end, which alone decides about plans.
 */
export class PurchaseFlow {
  private stopListening: (() => void) | undefined
  private isDisposed = false
  private purchaseQueue: Promise<void> = Promise.resolve()
  private readonly verifiedTokens = new Set<string>()
  private hideLoadingTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly logic: SubscribeMemberLogic,
    private readonly onPurchaseHandled: () => void,
  ) {}

  /**
   * From here on purchases are taken, those included that the last run of the app left behind. Undefined, and to be called
   * again, as long as the phone gives no store.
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
    loadingIndicator.dismiss()
    this.stopListening?.()
  }

  async handleUpgrade(): Promise<void> {
    const { canUpgrade, selectedOffer, selectedPlan } = this.logic
    if (!canUpgrade || isBoughtElsewhere(storedPlan.getUserRemaining())) return
    if (!selectedPlan) return showFailToast('No plan available')
    const store = await this.connectToStore()
    if (!selectedOffer || !store) return showFailToast(S.current.networkConnectionFailedPleaseTryAgain)

    loadingIndicator.show()
    try {
      const { product } = selectedOffer
      const owned = await ownedPurchases(store)
      if (this.isDisposed) return
      const unsettled = owned.filter((purchase) => this.isUnfulfilled(purchase))
      if (unsettled.length) {
        // It may be this very plan: the user was shown none, and must not pay again.
        loadingIndicator.dismiss()
        return this.enqueuePurchases(store, unsettled)
      }
      const active = owned.find((purchase) => isPaid(purchase) && purchase.isAutoRenewing)
      this.logic.trackingPoint(AnalyticEvent.subscribeUpgradeCheck, {
        plan_type: selectedPlan.name,
        billing_cycle: billingCycle(product),
        price: product.price,
        currency: product.currencyCode,
      })
      const accountId =
        active?.receipt.accountId || (await createPlanOrder(selectedPlan.id ?? '', product.price))
      if (this.isDisposed) return
      await store.buy(product, accountId, active && this.replacementFor(active, selectedPlan))
      // The indicator stays until the store says how it went.
    } catch (error) {
      if (this.isDisposed) return
      loadingIndicator.dismiss()
      showFailToast((error as Error).message)
    }
  }

  /** Both ways: the store delivers again what it knows, and the back end is told all of it at once. */
  async restore(): Promise<void> {
    this.logic.trackingPoint(AnalyticEvent.subscribeRestore)
    loadingIndicator.show()
    try {
      const store = await this.connectToStore()
      const owned = ((await store?.ownedPurchases()) ?? []).filter(isPaid)
      if (!store || !owned.length) return showFailToast(S.current.noActiveSubscriptionFoundForYourAccount)
      inAppLogUtil.logInfo(`Purchases that the store knows: ${owned.length}`)
      this.enqueuePurchases(
        store,
        owned.map((purchase) => ({ ...purchase, status: 'restored' })),
      )
      const purchases = owned.map(({ receipt }) => receiptToWire(receipt))
      const isRestored = isSuccessful(await ask(restorePurchases, { purchases }))
      if (isRestored) showSuccessToast(S.current.subscriptionRestoredSuccessfully)
      else showFailToast(S.current.restoreFailedPleaseCheckYourConnectionAndTryAgain)
    } catch (error) {
      inAppLogUtil.logError(`The store doesn't tell what was bought: ${error}`)
      showFailToast(S.current.restoreFailedPleaseCheckYourConnectionAndTryAgain)
    } finally {
      this.hideLoading()
    }
  }

  /** One after the other, each to its end, also when the store speaks again meanwhile. */
  private enqueuePurchases(store: AppStore, purchases: readonly StorePurchase[]): void {
    for (const purchase of purchases) {
      this.purchaseQueue = this.purchaseQueue
        .then(() => this.handlePurchase(store, purchase))
        .catch((error) => reportError(error))
    }
  }

  private async handlePurchase(store: AppStore, purchase: StorePurchase): Promise<void> {
    const { status, productId, receipt, isUnfinished } = purchase
    let isSettled = true
    clearTimeout(this.hideLoadingTimer)
    if (status === 'pending') {
      this.showLoading(S.current.pending)
      // Some payments take days. The store tells when it is through, and the page can be used meanwhile.
      this.hideLoadingTimer = setTimeout(() => this.hideLoading(), pendingOverlayTimeout)
    } else if (!receipt || !isPaid(purchase)) this.hideLoading()
    else if (status === 'restored' || !this.verifiedTokens.has(receipt.purchaseToken)) {
      inAppLogUtil.logInfo(`The store tells of a purchase: ${productId} ${status}`)
      isSettled = await this.verifyAndActivate(purchase, receipt)
    }
    // The store brings the others again: when the page is left, and at the next start.
    if (isUnfinished && isSettled) await store.complete(purchase).catch(() => {})
    await this.logic.refreshStatus()
  }

  /** False when the back end hasn't confirmed it: nobody has the plan yet that was paid for. */
  private async verifyAndActivate({ status }: StorePurchase, receipt: Receipt): Promise<boolean> {
    this.onPurchaseHandled()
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

  /** Whoever has left the page needn't wait on another one. */
  private showLoading(text?: string): void {
    if (!this.isDisposed) loadingIndicator.show(text)
  }

  private hideLoading(): void {
    if (!this.isDisposed) loadingIndicator.dismiss()
  }

  /** The user has begun to pay for it, and doesn't have it yet. */
  private isUnfulfilled({ status, isUnfinished, receipt }: OwnedPurchase): boolean {
    return status === 'pending' || (isUnfinished && !this.verifiedTokens.has(receipt.purchaseToken))
  }

  /**
   * Undefined for what costs and lasts the same: that is bought beside it. Of a plan that is no longer sold nobody knows
   * that, and it would go on to be paid as well.
   */
  private replacementFor(purchase: OwnedPurchase, chosen: SubscriptionPlan): Replacement | undefined {
    const plans = this.logic.catalogue?.plans ?? []
    const active = plans.find(({ androidProductId }) => androidProductId === purchase.productId)
    const more =
      (chosen.levels ?? 1) - (active?.levels ?? 1) || (chosen.duration ?? 1) - (active?.duration ?? 1)
    if (!more && active) return undefined
    return { purchase, mode: more > 0 ? 'CHARGE_PRORATED_PRICE' : 'DEFERRED' }
  }
}

const isPaid = ({ status }: StorePurchase) => status === 'purchased' || status === 'restored'

/** Rejects with words for the person: whoever buys without knowing what is owned may pay twice. */
async function ownedPurchases(store: AppStore): Promise<OwnedPurchase[]> {
  try {
    return await store.ownedPurchases()
  } catch (error) {
    inAppLogUtil.logError(`The store doesn't tell what was bought: ${error}`)
    throw new Error(S.current.networkConnectionFailedPleaseTryAgain)
  }
}

/** True when the plan has to be changed where it was bought; the user has been told. */
function isBoughtElsewhere({
  purchased_app_id: appId,
  purchased_platform: platform,
}: PlanInfoModel): boolean {
  const [app, place] = [otherApps[appId], otherPlatforms[platform]]
  if (app) {
    showInfoToast(
      S.current.weDetectedThatYourSubscriptionWasPurchasedThroughZorviToAvoidAnyIssuesPleaseUpgradeThere(app),
    )
  } else if (place) {
    showInfoToast(
      S.current.yourSubscriptionWasPurchasedViaIOSPleaseContinueOnThatPlatformToAvoidConflicts(place),
    )
  }
  return Boolean(app ?? place)
}

function trackPurchase({ productId, orderId = '', accountId = '' }: Receipt): void {
  const params = { PID: productId, type: 'subscription', OID: orderId, AOID: accountId }
  locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.subscribeSuccess, params)
}
