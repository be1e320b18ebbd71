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
    const { answer } = await ask(getReportContent, { conversation_id: this.conversationId })
    runInAction(() => {
      this.isLoading = false
      // The back end has given up on a report without a title.
      this.hasFailed = !answer?.title
      if (answer?.title) this.report = answer
    })
  }
}
