import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { getUsageLogs, type PlanLogModel } from '../../model/plan/planCalls'
import type { FooterState } from '../../ui/widgets/lists/SmartFooterLay'

const logTypes = ['all', 'deduction', 'deposit'] as const

/** The movements of one kind, newest first, page by page. */
export class SubscribeUsageLogLogic {
  list: readonly PlanLogModel[] = []
  tab = 0
  footer: FooterState = 'idle'
  private page = 0
  /** Which request was the last one; an earlier one has nothing to say any more. */
  private request = 0

  constructor() {
    makeAutoObservable<this, 'page' | 'request'>(this, { list: observableRef, page: false, request: false })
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

  /** The first page, when that could not be had before. */
  async loadMorePlanLogList(): Promise<void> {
    this.footer = 'loading'
    await this.load(this.list.length > 0 ? this.page + 1 : 0)
  }

  private async load(page: number): Promise<void> {
    const request = ++this.request
    const question = { size: '10', page: String(page), type: logTypes[this.tab]! }
    const { data } = await ask(getUsageLogs, question)
    if (request !== this.request) return
    runInAction(() => {
      if (!data) {
        this.footer = 'failed'
        return
      }
      this.list = page === 0 ? data.logs : [...this.list, ...data.logs]
      this.page = page
      this.footer = this.list.length < data.count ? 'idle' : 'noMore'
    })
  }
}
