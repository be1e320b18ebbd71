import { makeAutoObservable, observable, observableRef, runInAction, when } from 'mobx'
import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { listOf, text } from '../../core/json/Codec'
import { type PageSize, PPTDBHelper } from '../../database/PPTDBHelper'
import { exportPpt, getPptList } from '../../model/product/productCalls'

/** What every page is laid out for. */
export const pageWidth = 1280
const usualHeight = 720
/** A page that says it is higher is wrong, or means no good. */
const greatestHeight = 20_000

/** A deck of slides: each a whole HTML document. What the phone knows of it shows at once. */
export class SlideDeck {
  /** As they are shown. A newer version that arrives behind them shows the next time. */
  pages: readonly string[] | undefined
  hasFailed = false
  private hasMeasured = false
  private readonly sizes = observable.map<number, PageSize>()
  private reading: Promise<void> | undefined

  constructor(private readonly conversationId: string) {
    makeAutoObservable<this, 'conversationId' | 'sizes' | 'reading'>(this, {
      pages: observableRef,
      conversationId: false,
      sizes: false,
      reading: false,
    })
  }

  /** The back end is asked meanwhile, but what the phone has kept goes first. */
  async open(): Promise<void> {
    this.reading = this.readStored().catch((error) =>
      inAppLogUtil.logWarning(`The stored slides can't be read: ${error}`),
    )
    await this.fetch()
  }

  async fetch(): Promise<void> {
    runInAction(() => {
      this.hasFailed = false
    })
    const { answer } = await ask(getPptList, { conversation_id: this.conversationId })
    const pages = answer?.message.map(({ code = '' }) => code)
    await this.reading
    runInAction(() => {
      this.pages ??= pages
      this.hasFailed = !this.pages
    })
    if (pages) this.store(this.keep(pages))
  }

  heightOf(page: number): number {
    return this.sizes.get(page)?.height ?? usualHeight
  }

  measured(page: number, height: number): void {
    this.hasMeasured = true
    const size = { width: pageWidth, height: Math.min(greatestHeight, height) }
    if (height <= 0 || this.sizes.get(page)?.height === size.height) return
    runInAction(() => this.sizes.set(page, size))
    this.store(PPTDBHelper.updatePageSize(page, this.conversationId, size))
  }

  /** Has the back end make a PDF of it; empty when it could not. */
  async getPDFUrl(): Promise<string> {
    const { answer } = await ask(exportPpt, { conversation_id: this.conversationId, format: 'pdf' })
    return (answer?.success && answer.message) || ''
  }

  private async keep(pages: readonly string[]): Promise<void> {
    // So much to write would hold the first slide up.
    await when(() => this.hasMeasured, { timeout: 2000 }).catch(() => {})
    await PPTDBHelper.upsertPPTData(JSON.stringify(pages), this.sizes, this.conversationId, pages.length)
  }

  private async readStored(): Promise<void> {
    const [html, sizes] = await Promise.all([
      PPTDBHelper.getPageHtml(this.conversationId),
      PPTDBHelper.getPageSizeMap(this.conversationId),
    ])
    const stored = listOf(text).read(JSON.parse(html || '[]'))
    if (!stored?.length) return
    runInAction(() => {
      this.pages = stored
      this.sizes.replace(sizes)
    })
  }

  private store(writing: Promise<void>): void {
    writing.catch((error) => inAppLogUtil.logWarning(`The slides are not kept: ${error}`))
  }
}
