import type { AppStore, OwnedPurchase, Replacement, StoreProduct, StorePurchase } from './AppStore'

const requestTimeout = 10_000
const pollInterval = 4000

export interface DemoAppStoreOptions {
  /** Identify the buyer. */
  headers(): Record<string, string>
  /** Makes the back button call `close`. Returns a function that removes this handler. */
  pushBackHandler(close: () => void): () => void
}

/**
 * A fake store for testing purchases. No money is charged, and the purchase sheet says so. The sheet is a page of the
 * demo back end, shown in an iframe above the app.
 */
export class DemoAppStore implements AppStore {
  private readonly listeners = new Set<(purchases: StorePurchase[]) => void>()
  /** Tokens of the purchases that listeners have been told about. */
  private readonly reportedTokens = new Set<string>()
  private country: string | undefined
  private pollTimer: ReturnType<typeof setTimeout> | undefined
  private sheet: HTMLDialogElement | undefined

  constructor(
    private readonly baseUrl: string,
    private readonly environment: DemoAppStoreOptions,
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
    // The user has left the page in the meantime.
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
      // Nobody would be notified of a purchase any more.
      this.sheet?.close()
    }
  }

  /** Resolves when the sheet is closed, by the user or by itself. */
  private showSheet(flow: string): Promise<void> {
    return new Promise((resolve) => {
      const dialog = document.createElement('dialog')
      const frame = document.createElement('iframe')
      frame.src = `${this.baseUrl}/sheet/${flow}`
      frame.title = 'Store'
      const fullSize = { width: '100%', height: '100%', maxWidth: 'none', maxHeight: 'none', border: '0' }
      Object.assign(frame.style, { ...fullSize, display: 'block', colorScheme: 'dark' })
      Object.assign(dialog.style, { ...fullSize, padding: '0', background: 'none', overflow: 'hidden' })
      dialog.append(frame)

      const abortController = new AbortController()
      // A sheet that fails to load must not block the app.
      const timeout = setTimeout(() => dialog.close(), requestTimeout)
      window.addEventListener(
        'message',
        ({ source, data }) => {
          if (source !== frame.contentWindow) return
          if (data === 'store-sheet-open') clearTimeout(timeout)
          if (data === 'store-sheet-closed') dialog.close()
        },
        { signal: abortController.signal },
      )
      const removeBackHandler = this.environment.pushBackHandler(() => dialog.close())
      dialog.addEventListener('close', () => {
        removeBackHandler()
        clearTimeout(timeout)
        abortController.abort()
        dialog.remove()
        resolve()
      })
      this.sheet = dialog
      document.body.append(dialog)
      dialog.showModal()
    })
  }

  private async reportResult(flow: string, productId: string): Promise<void> {
    const result = await this.sendRequest<{ purchase: StorePurchase }>(`/flows/${flow}`).catch(
      () => undefined,
    )
    // Without a response, or if the sheet was closed too early, the payment may still go through. Keep polling.
    this.notifyListeners([result?.purchase ?? { status: 'error', productId, isUnfinished: false }])
    if (result?.purchase.status !== 'purchased') this.schedulePoll()
  }

  /** Reports purchases to the listeners, each successful one only once. */
  private notifyListeners(purchases: StorePurchase[]): void {
    const isNew = ({ status, receipt }: StorePurchase) =>
      status !== 'purchased' || !receipt || !this.reportedTokens.has(receipt.purchaseToken)
    const newPurchases = purchases.filter(isNew)
    for (const { status, receipt } of newPurchases)
      if (status === 'purchased' && receipt) this.reportedTokens.add(receipt.purchaseToken)
    if (newPurchases.length) for (const listener of this.listeners) listener(newPurchases)
  }

  /** Reports purchases that were never completed, and polls while a payment is pending. */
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

  private async sendRequest<Result = unknown>(path: string, body?: object): Promise<Result> {
    const response = await fetch(this.baseUrl + path, {
      method: body ? 'POST' : 'GET',
      headers: { ...(body && { 'Content-Type': 'application/json' }), ...this.environment.headers() },
      signal: AbortSignal.timeout(requestTimeout),
      ...(body && { body: JSON.stringify(body) }),
    })
    const result = await response.json()
    if (!response.ok) throw new Error(result.detail)
    return result
  }
}
