import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { getInvitationLog, type InvitationModel } from '../../model/referral/referralCalls'
import type { FooterState } from '../../ui/widgets/lists/SmartFooterLay'

/** Those who joined with the user's code, page by page. */
export class InvitationHistoryLogic {
  list: readonly InvitationModel[] = []
  /** While nothing can be shown yet. */
  isLoading = true
  footer: FooterState = 'idle'
  private page = 0
  /** Which request was the last one; an earlier one has nothing to say any more. */
  private request = 0

  constructor() {
    makeAutoObservable<this, 'page' | 'request'>(this, { list: observableRef, page: false, request: false })
  }

  refreshInvitationList(): Promise<void> {
    return this.load(1)
  }

  /** The first page, when that could not be had before. */
  async loadMoreInvitationList(): Promise<void> {
    this.footer = 'loading'
    await this.load(this.list.length > 0 ? this.page + 1 : 1)
  }

  private async load(page: number): Promise<void> {
    const request = ++this.request
    const { status, data } = await ask(getInvitationLog, { size: '10', page: String(page) })
    if (request !== this.request) return
    runInAction(() => {
      this.isLoading = false
      if (status !== 200) {
        this.footer = 'failed'
        return
      }
      // A page that can't be read is an empty one.
      const { items, total } = data ?? { items: [], total: 0 }
      this.list = page === 1 ? items : [...this.list, ...items]
      this.page = page
      this.footer = page === 1 || this.list.length < total ? 'idle' : 'noMore'
    })
  }
}
