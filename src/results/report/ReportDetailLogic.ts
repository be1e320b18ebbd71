import { makeAutoObservable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { getReportContent } from '../../model/product/productCalls'
import type { ReportDetailModel } from '../../model/product/ReportDetailModel'

/** One report on its way from the back end. */
export class ReportDetailLogic {
  report: ReportDetailModel | undefined
  isLoading = false
  /** Nothing came, or nothing that can be read. */
  hasFailed = false

  constructor(private readonly conversationId: string | undefined) {
    makeAutoObservable(this)
  }

  async fetchReportDetail(): Promise<void> {
    if (this.isLoading) return
    this.isLoading = Boolean(this.conversationId)
    this.hasFailed = !this.conversationId
    if (!this.conversationId) return
    const { data } = await ask(getReportContent, { conversation_id: this.conversationId })
    runInAction(() => {
      this.isLoading = false
      // One whose title is empty has been given up by the back end; without any, the card's stands over it.
      this.hasFailed = !data?.content || data.title === ''
      if (!this.hasFailed) this.report = data
    })
  }
}
