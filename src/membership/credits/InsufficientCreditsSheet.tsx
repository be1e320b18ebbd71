/*
 * Shows the user's total credits beside the estimated cost of a task, with a button to the plans
 * page and, if `canInvite` is set, another to the referral page. The figures come from the props,
 * and the lowest plan price comes from a hook. After a purchase, the sheet leaves the next step to
 * `onPurchased`, while an invitation opens the referral page in place of the top one.
 */
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { currentUserId } from '../../core/currentUserId'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { referralPage } from '../../routes/pages'
import { plansPage } from '../../routes/plansPage'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { useCheapestPlanPrice } from '../../user/plan/useCheapestPlanPrice'
import styles from './InsufficientCreditsSheet.module.css'

export interface InsufficientCreditsProps {
  /** Where the credits ran out, for analytics. */
  scene: string
  /**
   * The sheet displays the `totalCredits` of this object and doesn't request the balance itself.
   */
  plan: PlanInfoModel
  /** Cost of the rejected task. */
  estimatedCredits: string | undefined
  /**
   * Decided by the caller. The sheet just shows or hides the invitation button.
   */
  canInvite: boolean
  /** Called after a purchase, when the sheet is no longer needed. */
  onPurchased: () => void
}

/** Compares the user's credits with the estimated cost, and offers ways to get more. */
export const InsufficientCreditsSheet = observer(function InsufficientCreditsSheet({
  scene,
  plan,
  estimatedCredits = '0',
  canInvite,
  onPurchased,
}: InsufficientCreditsProps) {
  const analytics = locator.find(AnalyticsManager)
  // May be missing. With a price of "$5", the button shows the "start at" line and ends in "$5";
  // without one, that line is dropped and the label is `goPremium`.
  const price = useCheapestPlanPrice()
  // React takes the return value of an effect as its cleanup, so `preload` has to return nothing
  // or a function.
  useEffect(() => referralPage.preload(), [])

  const upgrade = async () => {
    // The functions that load this sheet's data report the scene under the key `sence` too, so the
    // spelling has to stay the same in all of them.
    analytics.event(AnalyticEvent.creditInfSub, { sence: scene })
    // Without a purchase the sheet stays as it is, and neither the success event nor `onPurchased`
    // follows.
    if (!(await plansPage.open())) return
    analytics.event(AnalyticEvent.creditInfSubSuccess, { sence: scene })
    onPurchased()
  }
  const invite = () => {
    analytics.event(AnalyticEvent.inviteFriendIntentClick, { platform: 'app', user_id: currentUserId() })
    void referralPage.openReplacingTop()
  }
  return (
    <BottomSheet>
      <div className={styles.content}>
        <h2>{S.current.insufficientCredits}</h2>
        <dl className={styles.credits}>
          <div>
            <dt>{S.current.yourCredits}</dt>
            <dd>{plan.totalCredits}</dd>
          </div>
          <div>
            <dt>{S.current.estimatedCost}</dt>
            <dd>{estimatedCredits}</dd>
          </div>
        </dl>
        <p className={styles.note}>
          <SvgIcon name="ic_subscribe_question_icon" size={16} />
          {S.current.finalCostMayVaryBasedOnActualUsage}
        </p>
        <button type="button" className={styles.upgrade} onClick={() => void upgrade()}>
          {price && <span className={styles.from}>{S.current.premiumPlansStartAtPrice(price).trim()}</span>}
          <span className={styles.premium}>
            <SvgIcon name="mine_free" size={22} />
            {price ? `${S.current.goPremiumFor} ${price}` : S.current.goPremium}
          </span>
        </button>
        {canInvite && (
          <CustomButton type="outlined" borderWidth={1} onPressed={invite}>
            {S.current.inviteToEarnCredits}
          </CustomButton>
        )}
      </div>
    </BottomSheet>
  )
})
