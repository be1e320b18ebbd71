import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../core/EventBus'
import { BuySuccessEvent } from '../core/events/BuySuccessEvent'
import { observePageVisibility } from '../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../core/navigator/useOwnRoute'
import { retryOnReconnect } from '../core/retryOnReconnect'
import { S } from '../l10n/S'
import { plansPage } from '../routes/plansPage'
import { SvgIcon } from '../ui/widgets/SvgIcon'
import { GlobalNetUtils, type NextLevelPrice } from '../user/plan/GlobalNetUtils'
import { storedPlanAndCredits } from '../user/plan/storedPlanAndCredits'
import styles from './SubscribeTitleWidget.module.css'

interface UpgradeBadge {
  price: string
  label: string
}

const highestPlanLevel = 2

/** The price of the next higher plan in the home page's title bar. Without a higher plan, shows the title. */
export const SubscribeTitleWidget = observer(function SubscribeTitleWidget({ title }: { title: string }) {
  const badge = useUpgradeBadge()
  if (!badge) return <h1 className={styles.title}>{title}</h1>
  return (
    <>
      <h1 className={styles.visuallyHidden}>{title}</h1>
      <button type="button" className={styles.badge} onClick={() => void plansPage.open()}>
        <strong>{badge.price}</strong>
        {badge.label}
        <SvgIcon name="icon_sparkle" size={14} className={styles.sparkle!} />
      </button>
    </>
  )
})

/** The price and label of the next higher plan. Keeps the last price if a refresh fails. */
function useUpgradeBadge(): UpgradeBadge | undefined {
  const [badge, setBadge] = useState<UpgradeBadge>()
  const { language } = S
  const page = useOwnRoute()
  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts depend on the app's language
  useEffect(() => {
    let isMounted = true
    /** The user's plan level when the price was fetched. Only a new level requires a new price. */
    let fetchedForLevel: number | undefined
    let hasFailed = false
    const fetchPrice = async () => {
      await GlobalNetUtils.onRequestUserRemaining()
      const { userPlanLevel: level } = storedPlanAndCredits.getUserRemaining()
      if (level === fetchedForLevel) return
      const nextPrice: NextLevelPrice | undefined =
        level === highestPlanLevel ? { level } : await GlobalNetUtils.onFetchNextLevelPrice(level)
      hasFailed = !nextPrice
      if (!isMounted || !nextPrice) return
      // Without a price, the next call fetches again, because the store may be available by then.
      if (nextPrice.product) fetchedForLevel = level
      const label = level >= 1 ? S.current.getPlus : S.current.goPremium2
      setBadge(nextPrice.product && { price: nextPrice.product.price, label })
    }
    let idleCallback = 0
    /** Lets the chats load first. */
    const fetchPriceWhenIdle = () => {
      cancelIdleCallback(idleCallback)
      idleCallback = requestIdleCallback(() => void fetchPrice(), { timeout: 3000 })
    }
    fetchPriceWhenIdle()
    const disposers = [
      // The plan may have expired meanwhile.
      observePageVisibility(page, (isVisible) => isVisible && fetchPriceWhenIdle()),
      retryOnReconnect(() => hasFailed && fetchPriceWhenIdle()),
      eventBus.on(BuySuccessEvent, () => void fetchPrice()),
    ]
    return () => {
      isMounted = false
      for (const dispose of disposers) dispose()
      cancelIdleCallback(idleCallback)
    }
  }, [language, page])
  return badge
}
