/*
 * Shows whether a store is available and lists its products for two fixed ids, with a button to
 * buy each. Opening the page starts two things side by side: a subscription that completes
 * unfinished purchases, and a first load of the products. Buying only starts a purchase; its
 * completion runs through the subscription, which lasts as long as the page is open.
 */
import { useCallback, useEffect, useState } from 'react'
import { showFailToast, showInfoToast } from '../../core/feedback/toastUtil'
import type { StoreProduct, StorePurchase } from '../../platform/store/AppStore'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { IAPStoreUtil } from '../../user/plan/IAPStoreUtil'
import { ActionButton } from './debugControls'
import styles from './IapDemoPage.module.css'

const productIds = ['plus_monthly', 'plus_quarterly']

/** Tests the connection to the app store, independently of the app's own purchase flow. */
export function IapDemoPage() {
  const [isAvailable, setAvailable] = useState(false)
  const [isLoading, setLoading] = useState(false)
  const [products, setProducts] = useState<StoreProduct[]>([])

  // The empty dependency list keeps this function the same between renders; otherwise the effect
  // below would subscribe and load again after each render. The effect passes its own check, so a
  // query that fails after the page was closed shows no toast. The refresh button uses the
  // default.
  const load = useCallback(async (isPageOpen: () => boolean = () => true) => {
    setLoading(true)
    const store = await IAPStoreUtil.store()
    // Set before the query, so a store whose products can't be read still counts as available.
    setAvailable(store !== undefined)
    try {
      if (store) setProducts(await store.products(productIds))
    } catch (error) {
      if (isPageOpen()) showFailToast(`查询商品失败: ${errorMessage(error)}`)
    }
    // Reached after a failed query too, because the error is caught above; otherwise the refresh
    // button would stay disabled.
    setLoading(false)
  }, [])

  useEffect(() => {
    let isOpen = true
    // Does nothing until there is a subscription, so the clean-up can call it at any time.
    let unsubscribe = () => {}
    void IAPStoreUtil.store().then((store) => {
      // The store may arrive after the page was closed. Subscribing then would leave a listener
      // that nothing removes.
      if (store && isOpen)
        unsubscribe = store.onPurchasesChanged((purchases) => void completePurchases(purchases))
    })
    void load(() => isOpen)
    return () => {
      isOpen = false
      unsubscribe()
    }
  }, [load])

  return (
    <div className={styles.page}>
      <ComAppBar title="IAP Demo (Google Play)" backgroundColor="#fff" leadingColor="#000" textColor="#000" />
      <header className={styles.state}>
        <strong data-available={isAvailable}>{isAvailable ? '商店可用' : '商店不可用'}</strong>
        <button type="button" title="刷新商品" disabled={isLoading} onClick={() => void load()}>
          ↻
        </button>
      </header>
      {isLoading && <progress className={styles.progress} />}
      {products.length === 0 && !isLoading && (
        <p className={styles.empty}>无可购买商品，请在 Google Play Console 创建商品并同步</p>
      )}
      <ul className={styles.products}>
        {products.map((product) => (
          <li key={product.id}>
            <button type="button" onClick={() => void buy(product)}>
              <span>
                {product.title}
                <small>{product.description}</small>
              </span>
              {product.price}
            </button>
          </li>
        ))}
      </ul>
      <footer className={styles.foot}>
        <ActionButton onTap={() => void showAvailability()}>检查 Billing 可用性</ActionButton>
      </footer>
    </div>
  )
}

/**
 * Anything can be thrown in JavaScript, so values that aren't an `Error` are turned into text.
 */
const errorMessage = (error: unknown) => (error instanceof Error ? error.message : String(error))

async function showAvailability(): Promise<void> {
  showInfoToast(`Billing 可用: ${(await IAPStoreUtil.store()) !== undefined}`)
}

async function buy(product: StoreProduct): Promise<void> {
  const store = await IAPStoreUtil.store()
  // Without a store the whole chain is skipped, including the toast.
  await store?.buy(product, '').catch((error) => showFailToast(`购买更新出错: ${errorMessage(error)}`))
}

/** Completes the purchases one after the other, and continues if one fails. */
async function completePurchases(purchases: StorePurchase[]): Promise<void> {
  const store = await IAPStoreUtil.store()
  // The catch sits inside the loop, so with purchases A, B and C a failure of B shows a toast and
  // C is still completed.
  for (const purchase of purchases.filter(({ isUnfinished }) => isUnfinished)) {
    await store?.complete(purchase).catch((error) => showFailToast(`购买更新出错: ${errorMessage(error)}`))
  }
}
