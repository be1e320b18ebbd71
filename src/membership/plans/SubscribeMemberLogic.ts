import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { loadingIndicator } from '../../core/feedback/loadingIndicator'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { getSubscriptionStatus } from '../../model/plan/planCalls'
import type { SubscriptionPlan } from '../../model/plan/SubscriptionPlan'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { AnalyticParams } from '../../platform/analytics/IAnalyticsService'
import {
  fetchPlanCatalog,
  getCachedCatalog,
  type PlanCatalog,
  type PlanOffer,
} from '../../user/plan/PlanCatalog'

const defaultTab = 'Plus'

/** The plans on sale, and which of them is chosen. Buying is the job of `PurchaseExchange`. */
export class SubscribeMemberLogic {
  catalogue: PlanCatalog | undefined = getCachedCatalog()
  /** The plans couldn't be fetched. Some may be known from before. */
  hasFailed = false
  /** The name of the chosen plan; each has one tab. */
  selectedTab = ''
  /** False while what is chosen is what the user has. */
  canUpgrade = true
  /** The chosen way to pay, by the plan's name. */
  private readonly selectedPlans = new Map<string, SubscriptionPlan>()
  /** The user has chosen something since the plans were last asked for. */
  private hasUserSelected = false

  constructor() {
    makeObservable<this, 'selectedPlans' | 'setCatalogue'>(this, {
      catalogue: observableRef,
      hasFailed: observable,
      selectedTab: observable,
      canUpgrade: observable,
      selectedPlans: observable,
      tabs: computed,
      offers: computed,
      setCatalogue: action,
    })
    if (this.catalogue) this.setCatalogue(this.catalogue)
  }

  get tabs(): string[] {
    return [...new Set(this.catalogue?.plans.map(({ name }) => name))]
  }

  /** What the page offers by itself. */
  private get initialTab(): string {
    return this.tabs.includes(defaultTab) ? defaultTab : (this.tabs[0] ?? '')
  }

  /** The ways to pay for the chosen plan. */
  get offers(): readonly PlanOffer[] {
    return this.catalogue?.offers.filter(({ plan }) => plan.name === this.selectedTab) ?? []
  }

  /** What is chosen; something that the store sells, if there is anything. */
  get selectedPlan(): SubscriptionPlan | undefined {
    const first = this.offers[0]?.plan ?? this.catalogue?.plans.find(({ name }) => name === this.selectedTab)
    return this.selectedPlans.get(this.selectedTab) ?? first
  }

  get selectedOffer(): PlanOffer | undefined {
    return this.offers.find(({ plan }) => plan.androidProductId === this.selectedPlan?.androidProductId)
  }

  /** What is known already stays in sight until the new one is there. Nobody notices an attempt that repeats by itself. */
  async loadSubscriptionData({ isRepeated = false } = {}): Promise<void> {
    const isCovering = !this.catalogue && !isRepeated
    if (isCovering) loadingIndicator.show()
    if (!isRepeated) this.hasUserSelected = false
    try {
      const catalogue = await fetchPlanCatalog()
      this.setCatalogue(catalogue)
      if (catalogue.offers.length) await this.refreshStatus({ choosesNext: true })
      else void this.showNoStoreDialog()
    } catch (error) {
      runInAction(() => {
        this.hasFailed = true
      })
      if (!isRepeated) showFailToast((error as Error).message)
    } finally {
      // Otherwise it may be a purchase that covers the page.
      if (isCovering) loadingIndicator.dismiss()
    }
  }

  /** Compares what is chosen with what the user has. Without an answer everything stays as it is. */
  async refreshStatus({ choosesNext = false } = {}): Promise<void> {
    const { data } = await ask(getSubscriptionStatus, {})
    if (!data) return
    const { android_product_id: productId = '', levels, duration } = data.plan ?? {}
    runInAction(() => {
      if (choosesNext) this.preselectUpgrade(productId)
      const { selectedPlan } = this
      const isSame = selectedPlan?.duration === duration && selectedPlan?.levels === levels
      this.canUpgrade = !selectedPlan || !data.plan || !isSame
    })
  }

  selectTab(name: string): void {
    this.trackingPoint(AnalyticEvent.subscribeTab, { plan_type: name })
    if (name === this.selectedTab) return
    this.hasUserSelected = true
    runInAction(() => {
      this.selectedTab = name
    })
    void this.refreshStatus()
  }

  selectPrice(plan: SubscriptionPlan): void {
    this.hasUserSelected = true
    runInAction(() => this.selectedPlans.set(this.selectedTab, plan))
    void this.refreshStatus()
    const cycle_type = plan.duration === 12 ? 'Yearly' : 'Monthly'
    this.trackingPoint(AnalyticEvent.subscribeCycleTab, { cycle_type })
  }

  trackingPoint(event: AnalyticEvent, params?: AnalyticParams): void {
    const user_id = locator.maybeFind(StorageService)?.getUserInfoData().id ?? ''
    locator.maybeFind(AnalyticsManager)?.event(event, params && { ...params, user_id })
  }

  private setCatalogue(catalogue: PlanCatalog): void {
    this.catalogue = catalogue
    this.hasFailed = false
    if (!this.hasUserSelected || !this.tabs.includes(this.selectedTab)) this.selectedTab = this.initialTab
  }

  /** Offers the first way to pay that lasts longer than what the user has, if the store sells it. */
  private preselectUpgrade(activeId: string): void {
    const { initialTab: tab, catalogue } = this
    if (this.hasUserSelected && this.selectedTab === tab) return
    const plans = catalogue?.plans.filter(({ name }) => name === tab) ?? []
    const active = plans.findIndex(({ androidProductId }) => androidProductId === activeId)
    if (active < 0) {
      this.selectedPlans.delete(tab)
      return
    }
    const months = ({ duration = 1 }: SubscriptionPlan) => duration
    const longer = plans.slice(active + 1).find((plan) => months(plan) > months(plans[active]!))
    if (!longer) this.selectedPlans.set(tab, plans[active]!)
    else if (catalogue?.offers.some(({ plan }) => plan === longer)) this.selectedPlans.set(tab, longer)
  }

  /** Nothing can be bought here: the page has nothing more to offer. */
  private async showNoStoreDialog(): Promise<void> {
    const planPage = navigator.top
    if (planPage?.name !== '/SubscribeMemberPage') return
    await noStoreDialog.open({
      title: S.current.billingIsntAvailableOnThisDevice,
      content: S.current.pleaseSwitchToABrowserOrTryAnotherDeviceToUpgrade,
      buttonText: S.current.ok,
      onConfirm: () => navigator.pop(),
    })
    // A notification may have led elsewhere meanwhile.
    navigator.remove(planPage)
  }
}

const noStoreDialog = page(
  '/NoStoreDialog',
  async () => (await import('../../ui/dialogs/CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)
