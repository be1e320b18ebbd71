import { makeAutoObservable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { getReportContent } from '../../model/product/productEndpoints'
import type { ReportDetailModel } from '../../model/product/ReportDetailModel'

/** Loads a report. */
export class ReportDetailLogic {
  report: ReportDetailModel | undefined
  isLoading = false
  /** True if the request has failed, or the response contains no report. */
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
      // An empty title means that the back end has given up on the report. If the title is missing, the page shows
      // the one from the card.
      this.hasFailed = !data?.content || data.title === ''
      if (!this.hasFailed) this.report = data
    })
  }
}
