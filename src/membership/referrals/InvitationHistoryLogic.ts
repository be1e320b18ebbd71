import { makeAutoObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { getInvitedFriends, type InvitationModel } from '../../model/referral/referralEndpoints'
import type { FooterState } from '../../ui/widgets/lists/SmartFooterLay'

/** The friends who joined with the user's code, loaded page by page. */
export class InvitationHistoryLogic {
  list: readonly InvitationModel[] = []
  /** True until the first response arrives. */
  isLoading = true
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

  refreshInvitationList(): Promise<void> {
    return this.load(1)
  }

  /** Loads the next page, or the first one if that failed before. */
  async loadMoreInvitationList(): Promise<void> {
    this.footer = 'loading'
    await this.load(this.list.length > 0 ? this.page + 1 : 1)
  }

  private async load(page: number): Promise<void> {
    const requestId = ++this.latestRequestId
    const { status, data } = await ask(getInvitedFriends, { size: '10', page: String(page) })
    if (requestId !== this.latestRequestId) return
    runInAction(() => {
      this.isLoading = false
      if (status !== 200) {
        this.footer = 'failed'
        return
      }
      // Treats an invalid response as an empty page.
      const { items, total } = data ?? { items: [], total: 0 }
      this.list = page === 1 ? items : [...this.list, ...items]
      this.page = page
      // Always `idle` after the first page, because the dialog takes an empty list with another footer for a failure.
      this.footer = page === 1 || this.list.length < total ? 'idle' : 'noMore'
    })
  }
}
