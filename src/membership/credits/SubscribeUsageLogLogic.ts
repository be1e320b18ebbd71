import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { getUsageLogs, type PlanLogModel } from '../../model/plan/planCalls'
import type { FooterState } from '../../ui/widgets/lists/SmartFooterLay'

const types = ['all', 'deduction', 'deposit'] as const

/** The movements of one kind, newest first, page by page. */
export class SubscribeUsageLogLogic {
  list: readonly PlanLogModel[] = []
  tab = 0
  footer: FooterState = 'idle'
  private page = 0

  constructor() {
    makeAutoObservable<this, 'page'>(this, { list: observableRef, page: false })
  }

  get curTabIndex(): number {
    return this.tab
  }

  set curTabIndex(tab: number) {
    this.tab = tab
    this.list = []
    void this.refreshPlanLogList()
  }

  refreshPlanLogList(): Promise<void> {
    return this.load(0)
  }

  async loadMorePlanLogList(): Promise<void> {
    this.footer = 'loading'
    await this.load(this.page + 1)
  }

  /** A reply that comes after the user has chosen another tab is dropped. */
  private async load(page: number): Promise<void> {
    const { tab } = this
    const { answer } = await ask(getUsageLogs, { size: '10', page: String(page), type: types[tab]! })
    if (tab !== this.tab) return
    runInAction(() => {
      if (!answer) {
        this.footer = 'failed'
        return
      }
      this.list = page === 0 ? answer.logs : [...this.list, ...answer.logs]
      this.page = page
      this.footer = this.list.length < answer.count ? 'idle' : 'noMore'
    })
  }
}
