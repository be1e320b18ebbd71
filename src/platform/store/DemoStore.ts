import type { AppStore, OwnedPurchase, Replacement, StoreProduct, StorePurchase } from './AppStore'

const requestTimeout = 10_000
const pollInterval = 4000

export interface StoreEnvironment {
  /** They say who is buying. */
  headers(): Record<string, string>
  /** Has the phone's back close something. To be called back when it is closed. */
  pushBackHandler(close: () => void): () => void
}

/**
 * A store for trying purchases out: no money moves, and its purchase sheet says so. The sheet is a page of the store's
 * own, in a frame over the app, as a phone's store has its own over everything.
 */
export class DemoStore implements AppStore {
  private readonly listeners = new Set<(purchases: StorePurchase[]) => void>()
  /** The tokens of what was told already. */
  private readonly reportedTokens = new Set<string>()
  private country: string | undefined
  private pollTimer: ReturnType<typeof setTimeout> | undefined
  private sheet: HTMLDialogElement | undefined

  constructor(
    private readonly baseUrl: string,
    private readonly environment: StoreEnvironment,
  ) {}

  async countryCode(): Promise<string> {
    this.country ??= (await this.sendRequest<{ country_code: string }>('/account')).country_code
    return this.country
  }

  async products(ids: readonly string[]): Promise<StoreProduct[]> {
    return (await this.sendRequest<{ products: StoreProduct[] }>('/products', { ids })).products
  }

  async buy(product: StoreProduct, accountId: string, replacement?: Replacement): Promise<void> {
    const { flow } = await this.sendRequest<{ flow: string }>('/flows', {
      product_id: product.id,
      account_id: accountId,
      replaced_token: replacement?.purchase.receipt.purchaseToken,
      mode: replacement?.mode,
    })
    // Whoever wanted to buy has gone back meanwhile.
    if (this.listeners.size === 0) return
    void this.showSheet(flow).then(() => this.reportResult(flow, product.id))
  }

  async complete({ receipt }: StorePurchase): Promise<void> {
    if (receipt) await this.sendRequest('/complete', { purchase_token: receipt.purchaseToken })
  }

  async ownedPurchases(): Promise<OwnedPurchase[]> {
    return (await this.sendRequest<{ purchases: OwnedPurchase[] }>('/purchases')).purchases
  }

  onPurchasesChanged(onPurchases: (purchases: StorePurchase[]) => void): () => void {
    this.listeners.add(onPurchases)
    void this.checkPurchases()
    return () => {
      this.listeners.delete(onPurchases)
      if (this.listeners.size) return
      clearTimeout(this.pollTimer)
      this.reportedTokens.clear()
      // Nobody would hear of what is paid there.
      this.sheet?.close()
    }
  }

  /** Resolves when it is closed, by whomever. */
  private showSheet(flow: string): Promise<void> {
    return new Promise((resolve) => {
      const dialog = document.createElement('dialog')
      const frame = document.createElement('iframe')
      frame.src = `${this.baseUrl}/sheet/${flow}`
      frame.title = 'Store'
      const whole = { width: '100%', height: '100%', maxWidth: 'none', maxHeight: 'none', border: '0' }
      Object.assign(frame.style, { ...whole, display: 'block', colorScheme: 'dark' })
      Object.assign(dialog.style, { ...whole, padding: '0', background: 'none', overflow: 'hidden' })
      dialog.append(frame)

      const listening = new AbortController()
      // A sheet that can't be fetched must not hold the app.
      const timeout = setTimeout(() => dialog.close(), requestTimeout)
      window.addEventListener(
        'message',
        ({ source, data }) => {
          if (source !== frame.contentWindow) return
          if (data === 'store-sheet-open') clearTimeout(timeout)
          if (data === 'store-sheet-closed') dialog.close()
        },
        listening,
      )
      const leaveBack = this.environment.pushBackHandler(() => dialog.close())
      dialog.addEventListener('close', () => {
        leaveBack()
        clearTimeout(timeout)
        listening.abort()
        dialog.remove()
        resolve()
      })
      this.sheet = dialog
      document.body.append(dialog)
      dialog.showModal()
    })
  }

  private async reportResult(flow: string, productId: string): Promise<void> {
    const end = await this.sendRequest<{ purchase: StorePurchase }>(`/flows/${flow}`).catch(() => undefined)
    // It may have been paid all the same, when there is no answer or the sheet was closed while it was being paid.
    this.notifyListeners([end?.purchase ?? { status: 'error', productId, isUnfinished: false }])
    if (end?.purchase.status !== 'purchased') this.schedulePoll()
  }

  private notifyListeners(purchases: StorePurchase[]): void {
    const isNews = ({ status, receipt }: StorePurchase) =>
      status !== 'purchased' || !receipt || !this.reportedTokens.has(receipt.purchaseToken)
    const news = purchases.filter(isNews)
    for (const { status, receipt } of news)
      if (status === 'purchased' && receipt) this.reportedTokens.add(receipt.purchaseToken)
    if (news.length) for (const listener of this.listeners) listener(news)
  }

  /** Finds what was paid and never completed, and waits for what is still being paid. */
  private async checkPurchases(): Promise<void> {
    clearTimeout(this.pollTimer)
    if (!this.listeners.size) return
    const owned = await this.ownedPurchases().catch(() => undefined)
    this.notifyListeners(
      owned?.filter(({ status, isUnfinished }) => status === 'purchased' && isUnfinished) ?? [],
    )
    if (!owned || owned.some(({ status }) => status === 'pending')) this.schedulePoll()
  }

  private schedulePoll(): void {
    clearTimeout(this.pollTimer)
    if (this.listeners.size) this.pollTimer = setTimeout(() => void this.checkPurchases(), pollInterval)
  }

  private async sendRequest<Answer = unknown>(path: string, question?: object): Promise<Answer> {
    const reply = await fetch(this.baseUrl + path, {
      method: question ? 'POST' : 'GET',
      headers: { ...(question && { 'Content-Type': 'application/json' }), ...this.environment.headers() },
      signal: AbortSignal.timeout(requestTimeout),
      ...(question && { body: JSON.stringify(question) }),
    })
    const answer = await reply.json()
    if (!reply.ok) throw new Error(answer.detail)
    return answer
  }
}
