import { makeAutoObservable, observable, observableRef, runInAction, when } from 'mobx'
import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { listOf, text } from '../../core/json/Codec'
import { type PageSize, PPTDBHelper } from '../../database/PPTDBHelper'
import { exportSlides, getSlidePages } from '../../model/product/productEndpoints'

/** Width for which all slides are designed, in px. */
export const slideWidth = 1280
const defaultSlideHeight = 720
/** Slides that claim to be higher are broken or malicious. */
const maxSlideHeight = 20_000

/** A deck of slides, each of which is an HTML document. Shows cached slides immediately. */
export class SlideDeck {
  /** The visible slides. If a newer version arrives later, it's shown the next time. */
  pages: readonly string[] | undefined
  hasFailed = false
  private hasMeasuredSlide = false
  private readonly sizes = observable.map<number, PageSize>()
  private cacheRead: Promise<void> | undefined

  constructor(private readonly conversationId: string) {
    makeAutoObservable<this, 'conversationId' | 'sizes' | 'cacheRead'>(this, {
      pages: observableRef,
      conversationId: false,
      sizes: false,
      cacheRead: false,
    })
  }

  /** Reads the cache and requests the latest slides at the same time. Cached slides take precedence. */
  async load(): Promise<void> {
    this.cacheRead = this.loadFromCache().catch((error) =>
      inAppLogUtil.logWarning(`Failed to read the cached slides: ${error}`),
    )
    await this.fetch()
  }

  async fetch(): Promise<void> {
    runInAction(() => {
      this.hasFailed = false
    })
    const { data } = await ask(getSlidePages, { conversation_id: this.conversationId })
    const pages = data?.message.map(({ code = '' }) => code)
    await this.cacheRead
    runInAction(() => {
      this.pages ??= pages
      this.hasFailed = !this.pages
    })
    if (pages) this.logFailedWrite(this.saveToCache(pages))
  }

  getSlideHeight(page: number): number {
    return this.sizes.get(page)?.height ?? defaultSlideHeight
  }

  setSlideHeight(page: number, height: number): void {
    this.hasMeasuredSlide = true
    const size = { width: slideWidth, height: Math.min(maxSlideHeight, height) }
    if (height <= 0 || this.sizes.get(page)?.height === size.height) return
    runInAction(() => this.sizes.set(page, size))
    this.logFailedWrite(PPTDBHelper.updatePageSize(page, this.conversationId, size))
  }

  /** Has the back end create a PDF, and returns its URL. Empty if that fails. */
  async getPDFUrl(): Promise<string> {
    const { data } = await ask(exportSlides, { conversation_id: this.conversationId, format: 'pdf' })
    return (data?.success && data.message) || ''
  }

  private async saveToCache(pages: readonly string[]): Promise<void> {
    // Writing this much data would delay the first slide, so wait until that is visible.
    await when(() => this.hasMeasuredSlide, { timeout: 2000 }).catch(() => {})
    await PPTDBHelper.upsertPPTData(JSON.stringify(pages), this.sizes, this.conversationId, pages.length)
  }

  private async loadFromCache(): Promise<void> {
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

  private logFailedWrite(writing: Promise<void>): void {
    writing.catch((error) => inAppLogUtil.logWarning(`Failed to cache the slides: ${error}`))
  }
}
