import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../core/EventBus'
import { BuySuccessEvent } from '../core/events/BuySuccessEvent'
import { observePageVisibility } from '../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../core/navigator/useOwnRoute'
import { onReconnect } from '../core/onReconnect'
import { S } from '../l10n/S'
import { subscribeMemberPage } from '../routes/subscribeMemberPage'
import { SvgIcon } from '../ui/widgets/SvgIcon'
import { GlobalNetUtils, type NextLevelPrice } from '../user/plan/GlobalNetUtils'
import { storedPlan } from '../user/plan/storedPlan'
import styles from './SubscribeTitleWidget.module.css'

interface UpgradeBadge {
  price: string
  label: string
}

const highestPlanLevel = 2

/** What the next plan costs, in the middle of the home page's bar. Without a next one the bar has its title. */
export const SubscribeTitleWidget = observer(function SubscribeTitleWidget({ title }: { title: string }) {
  const badge = useUpgradeBadge()
  if (!badge) return <h1 className={styles.title}>{title}</h1>
  return (
    <>
      <h1 className={styles.unseen}>{title}</h1>
      <button type="button" className={styles.badge} onClick={() => void subscribeMemberPage.open()}>
        <strong>{badge.price}</strong>
        {badge.label}
        <SvgIcon name="icon_sparkle" size={14} className={styles.sparkle!} />
      </button>
    </>
  )
})

/** A price that nobody can confirm just now stays. */
function useUpgradeBadge(): UpgradeBadge | undefined {
  const [badge, setBadge] = useState<UpgradeBadge>()
  const { language } = S
  const page = useOwnRoute()
  // biome-ignore lint/correctness/useExhaustiveDependencies: prices are written in the person's language
  useEffect(() => {
    let isHere = true
    /** The plan whose next one is shown: as long as it is the same, so are the prices. */
    let shownFor: number | undefined
    let hasFailed = false
    const fetch = async () => {
      await GlobalNetUtils.onRequestUserRemaining()
      const { userPlanLevel: level } = storedPlan.getUserRemaining()
      if (level === shownFor) return
      const next: NextLevelPrice | undefined =
        level === highestPlanLevel ? { level } : await GlobalNetUtils.onFetchNextLevelPrice(level)
      hasFailed = !next
      if (!isHere || !next) return
      // A store that isn't there now may be there later.
      if (next.product) shownFor = level
      const label = level >= 1 ? S.current.getPlus : S.current.goPremium2
      setBadge(next.product && { price: next.product.price, label })
    }
    let idle = 0
    /** The conversations come first. */
    const fetchSoon = () => {
      cancelIdleCallback(idle)
      idle = requestIdleCallback(() => void fetch(), { timeout: 3000 })
    }
    fetchSoon()
    const endings = [
      // The plan may have ended since the last time.
      observePageVisibility(page, (isInSight) => isInSight && fetchSoon()),
      onReconnect(() => hasFailed && fetchSoon()),
      eventBus.on(BuySuccessEvent, () => void fetch()),
    ]
    return () => {
      isHere = false
      for (const end of endings) end()
      cancelIdleCallback(idle)
    }
  }, [language, page])
  return badge
}
