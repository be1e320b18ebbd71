import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { progressPopup } from '../../core/feedback/progressPopup'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { getActiveSubscription } from '../../model/plan/planEndpoints'
import type { SubscriptionPlan } from '../../model/plan/SubscriptionPlan'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { AnalyticParams } from '../../platform/analytics/IAnalyticsService'
import {
  fetchPlanCatalog,
  getCachedPlanCatalog,
  type PlanCatalog,
  type PlanOffer,
} from '../../user/plan/PlanCatalog'

const defaultTab = 'Plus'

/** The plans for sale and the user's selection. `PurchaseFlow` handles the purchase. */
export class SubscribeMemberLogic {
  catalog: PlanCatalog | undefined = getCachedPlanCatalog()
  /** The plans failed to load. Cached ones may still be shown. */
  hasFailed = false
  /** Name of the selected plan. Each plan has one tab for all its billing periods. */
  selectedTab = ''
  /** False if the selected plan is the user's current one. */
  canUpgrade = true
  /** The selected billing period of each plan, by the plan's name. */
  private readonly selectedPlans = new Map<string, SubscriptionPlan>()
  /** The user has selected something since the plans were last loaded. */
  private hasUserSelected = false

  constructor() {
    makeObservable<this, 'selectedPlans' | 'setCatalog'>(this, {
      catalog: observableRef,
      hasFailed: observable,
      selectedTab: observable,
      canUpgrade: observable,
      selectedPlans: observable,
      tabs: computed,
      offers: computed,
      setCatalog: action,
    })
    if (this.catalog) this.setCatalog(this.catalog)
  }

  get tabs(): string[] {
    return [...new Set(this.catalog?.plans.map(({ name }) => name))]
  }

  /** The tab that is selected by default. */
  private get initialTab(): string {
    return this.tabs.includes(defaultTab) ? defaultTab : (this.tabs[0] ?? '')
  }

  /** The billing periods that the store sells for the selected plan. */
  get offers(): readonly PlanOffer[] {
    return this.catalog?.offers.filter(({ plan }) => plan.name === this.selectedTab) ?? []
  }

  /** The selected plan and billing period. By default, the first one that the store sells, if any. */
  get selectedPlan(): SubscriptionPlan | undefined {
    const first = this.offers[0]?.plan ?? this.catalog?.plans.find(({ name }) => name === this.selectedTab)
    return this.selectedPlans.get(this.selectedTab) ?? first
  }

  get selectedOffer(): PlanOffer | undefined {
    return this.offers.find(({ plan }) => plan.androidProductId === this.selectedPlan?.androidProductId)
  }

  /**
   * Loads the plans for sale. Known plans stay visible meanwhile. With `isAutoRetry`, neither a loading indicator nor
   * an error is shown.
   */
  async loadSubscriptionData({ isAutoRetry = false } = {}): Promise<void> {
    const showsLoading = !this.catalog && !isAutoRetry
    if (showsLoading) progressPopup.show()
    if (!isAutoRetry) this.hasUserSelected = false
    try {
      const catalog = await fetchPlanCatalog()
      this.setCatalog(catalog)
      if (catalog.offers.length) await this.refreshCanUpgrade({ preselectsUpgrade: true })
      else void this.showNoStoreDialog()
    } catch (error) {
      runInAction(() => {
        this.hasFailed = true
      })
      if (!isAutoRetry) showFailToast((error as Error).message)
    } finally {
      // The loading indicator may belong to a purchase. Leave that one alone.
      if (showsLoading) progressPopup.dismiss()
    }
  }

  /** Compares the selected plan with the user's current one. Changes nothing if the request fails. */
  async refreshCanUpgrade({ preselectsUpgrade = false } = {}): Promise<void> {
    const { data } = await ask(getActiveSubscription, {})
    if (!data) return
    const { android_product_id: productId = '', levels, duration } = data.plan ?? {}
    runInAction(() => {
      if (preselectsUpgrade) this.preselectUpgrade(productId)
      const { selectedPlan } = this
      const isCurrentPlan =
        selectedPlan && data.plan && selectedPlan.duration === duration && selectedPlan.levels === levels
      this.canUpgrade = !isCurrentPlan
    })
  }

  selectTab(name: string): void {
    this.trackingPoint(AnalyticEvent.subscribeTab, { plan_type: name })
    if (name === this.selectedTab) return
    this.hasUserSelected = true
    runInAction(() => {
      this.selectedTab = name
    })
    void this.refreshCanUpgrade()
  }

  selectPrice(plan: SubscriptionPlan): void {
    this.hasUserSelected = true
    runInAction(() => this.selectedPlans.set(this.selectedTab, plan))
    void this.refreshCanUpgrade()
    const cycle_type = plan.duration === 12 ? 'Yearly' : 'Monthly'
    this.trackingPoint(AnalyticEvent.subscribeCycleTab, { cycle_type })
  }

  trackingPoint(event: AnalyticEvent, params?: AnalyticParams): void {
    const user_id = locator.maybeFind(StorageService)?.getUserInfoData().id ?? ''
    locator.maybeFind(AnalyticsManager)?.event(event, params && { ...params, user_id })
  }

  private setCatalog(catalog: PlanCatalog): void {
    this.catalog = catalog
    this.hasFailed = false
    if (!this.hasUserSelected || !this.tabs.includes(this.selectedTab)) this.selectedTab = this.initialTab
  }

  /** Selects the next longer billing period after the user's current one, if the store sells it. */
  private preselectUpgrade(activeId: string): void {
    const { initialTab: tab, catalog } = this
    if (this.hasUserSelected && this.selectedTab === tab) return
    const plans = catalog?.plans.filter(({ name }) => name === tab) ?? []
    const activeIndex = plans.findIndex(({ androidProductId }) => androidProductId === activeId)
    if (activeIndex < 0) {
      this.selectedPlans.delete(tab)
      return
    }
    const months = ({ duration = 1 }: SubscriptionPlan) => duration
    const longer = plans.slice(activeIndex + 1).find((plan) => months(plan) > months(plans[activeIndex]!))
    if (!longer) this.selectedPlans.set(tab, plans[activeIndex]!)
    else if (catalog?.offers.some(({ plan }) => plan === longer)) this.selectedPlans.set(tab, longer)
  }

  /** Explains that nothing can be bought on this device, then closes the page. */
  private async showNoStoreDialog(): Promise<void> {
    const planPage = navigator.top
    if (planPage?.name !== '/SubscribeMemberPage') return
    await noStoreDialog.open({
      title: S.current.billingIsntAvailableOnThisDevice,
      content: S.current.pleaseSwitchToABrowserOrTryAnotherDeviceToUpgrade,
      buttonText: S.current.ok,
      onConfirm: () => navigator.pop(),
    })
    // Not `pop`, because a notification may have opened another page meanwhile.
    navigator.remove(planPage)
  }
}

const noStoreDialog = page(
  '/NoStoreDialog',
  async () => (await import('../../ui/dialogs/CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)
