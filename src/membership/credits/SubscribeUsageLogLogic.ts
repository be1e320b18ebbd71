/*
 * Fetches the credit log for the selected tab in pages of ten, and derives the footer of the list
 * from each response. Changing the tab, refreshing and loading more all end in `load`, which
 * numbers its requests so that just the newest one may change the list.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { getCreditTransactions, type PlanLogModel } from '../../model/plan/planEndpoints'
import type { FooterState } from '../../ui/widgets/lists/SmartFooterLay'

/**
 * Indexed by `tab`, so the order has to match the tabs of the page: 1 is the tab for spent credits
 * and requests `deduction`.
 */
const logTypes = ['all', 'deduction', 'deposit'] as const

/** Log of spent and earned credits, newest first, loaded page by page. */
export class SubscribeUsageLogLogic {
  list: readonly PlanLogModel[] = []
  tab = 0
  footer: FooterState = 'idle'
  private page = 0
  /** Responses to earlier requests are ignored. */
  private latestRequestId = 0

  constructor() {
    makeAutoObservable<this, 'page' | 'latestRequestId'>(this, {
      list: observableRef,
      page: false,
      latestRequestId: false,
    })
  }

  get curTabIndex(): number {
    return this.tab
  }

  set curTabIndex(tab: number) {
    this.tab = tab
    this.list = []
    this.footer = 'loading'
    void this.refreshPlanLogList()
  }

  refreshPlanLogList(): Promise<void> {
    return this.load(0)
  }

  /** Loads the next page, or the first one if that failed before. */
  async loadMorePlanLogList(): Promise<void> {
    this.footer = 'loading'
    await this.load(this.list.length > 0 ? this.page + 1 : 0)
  }

  private async load(page: number): Promise<void> {
    const requestId = ++this.latestRequestId
    const params = { size: '10', page: String(page), type: logTypes[this.tab]! }
    const { data } = await ask(getCreditTransactions, params)
    if (requestId !== this.latestRequestId) return
    runInAction(() => {
      if (!data) {
        this.footer = 'failed'
        return
      }
      this.list = page === 0 ? data.logs : [...this.list, ...data.logs]
      // Advances only on success, so loading more after a failure requests the same page again.
      this.page = page
      // With a `count` of 23, the footer is `idle` after 10 and 20 entries, and `noMore` after 23.
      this.footer = this.list.length < data.count ? 'idle' : 'noMore'
    })
  }
}
