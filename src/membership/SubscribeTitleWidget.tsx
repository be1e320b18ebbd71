import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../core/EventBus'
import { BuySuccessEvent } from '../core/events/BuySuccessEvent'
import { S } from '../l10n/S'
import { subscribeMemberPage } from '../routes/subscribeMemberPage'
import { PictureIcon } from '../ui/widgets/PictureIcon'
import { GlobalNetUtils } from '../user/plan/GlobalNetUtils'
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: prices are written in the person's language
  useEffect(() => {
    let isHere = true
    const fetch = async () => {
      await GlobalNetUtils.onRequestUserRemaining()
      const { userPlanLevel: level } = storedPlan.getUserRemaining()
      if (level === topLevel) return isHere && setBadge(undefined)
      const next = await GlobalNetUtils.onFetchNextLevelPrice(level)
      if (!isHere || !next) return
      const label = level >= 1 ? S.current.getPlus : S.current.goPremium2
      setBadge(next.details && { price: next.details.price, label })
    }
    // The conversations come first.
    const idle = requestIdleCallback(() => void fetch(), { timeout: 3000 })
    const stop = eventBus.on(BuySuccessEvent, () => void fetch())
    return () => {
      isHere = false
      cancelIdleCallback(idle)
      stop()
    }
  }, [language])
  return badge
}
