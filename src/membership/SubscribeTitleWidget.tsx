import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../core/EventBus'
import { BuySuccessEvent } from '../core/events/BuySuccessEvent'
import { useOwnRoute } from '../core/navigator/useOwnRoute'
import { followSight } from '../core/navigator/whileInSight'
import { onNetworkBack } from '../core/onNetworkBack'
import { S } from '../l10n/S'
import { subscribeMemberPage } from '../routes/subscribeMemberPage'
import { PictureIcon } from '../ui/widgets/PictureIcon'
import { GlobalNetUtils, type NextLevelPrice } from '../user/plan/GlobalNetUtils'
import { storedPlan } from '../user/plan/storedPlan'
import styles from './SubscribeTitleWidget.module.css'

interface Badge {
  price: string
  label: string
}

const topLevel = 2

/** What the next plan costs, in the middle of the home page's bar. Without a next one the bar has its title. */
export const SubscribeTitleWidget = observer(function SubscribeTitleWidget({ title }: { title: string }) {
  const badge = useBadge()
  if (!badge) return <h1 className={styles.title}>{title}</h1>
  return (
    <>
      <h1 className={styles.unseen}>{title}</h1>
      <button type="button" className={styles.badge} onClick={() => void subscribeMemberPage.open()}>
        <strong>{badge.price}</strong>
        {badge.label}
        <PictureIcon name="icon_sparkle" size={14} className={styles.sparkle!} />
      </button>
    </>
  )
})

/** A price that nobody can confirm just now stays. */
function useBadge(): Badge | undefined {
  const [badge, setBadge] = useState<Badge>()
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
        level === topLevel ? { level } : await GlobalNetUtils.onFetchNextLevelPrice(level)
      hasFailed = !next
      if (!isHere || !next) return
      // A store that isn't there now may be there later.
      if (next.details) shownFor = level
      const label = level >= 1 ? S.current.getPlus : S.current.goPremium2
      setBadge(next.details && { price: next.details.price, label })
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
      followSight(page, (isInSight) => isInSight && fetchSoon()),
      onNetworkBack(() => hasFailed && fetchSoon()),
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
