/*
 * Shows the user's plan and credits above a log of transactions, which three tabs filter. The log
 * and its footer live in a `SubscribeUsageLogLogic` that belongs to the page, and changes to its
 * observable fields render the page again. The balance is component state that starts with the
 * `planInfo` prop. `RefreshableList` asks for a refresh or another page through callbacks, and a
 * purchase on the plans page renews both the balance and the log.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { Global } from '../../core/environment/Global'
import { parseAsUtc } from '../../core/format/parseAsUtc'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import type { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import type { PlanLogModel } from '../../model/plan/planEndpoints'
import { plansPage } from '../../routes/plansPage'
import { DialogCard } from '../../ui/dialogs/DialogCard'
import { DialogPage } from '../../ui/dialogs/DialogPage'
import { openUrl } from '../../ui/media/web/openUrl'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { RefreshableList } from '../../ui/widgets/lists/RefreshableList'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GlobalNetUtils } from '../../user/plan/GlobalNetUtils'
import { SubscribeUsageLogLogic } from './SubscribeUsageLogLogic'
import styles from './SubscribeUsageLogPage.module.css'

export const SubscribeUsageLogPage = observer(function SubscribeUsageLogPage({
  planInfo: initialPlanInfo,
}: {
  planInfo: PlanInfoModel
}) {
  // The initializer runs once per mounted page. An instance created directly while rendering would
  // lose the list and the request counter each time.
  const [logic] = useState(() => new SubscribeUsageLogLogic())
  // The prop only provides the first value. Later changes to it don't reach the state.
  const [planInfo, setPlanInfo] = useState(initialPlanInfo)
  // An empty list with an `idle` footer means that no response has arrived yet, so loading more is
  // withheld and the refresh on mount fetches the first page. If that fails, the footer becomes
  // `failed` and the callback returns, which allows another attempt.
  const canLoadMore = logic.list.length > 0 || logic.footer !== 'idle'
  const viewPlan = async () => {
    if (!(await plansPage.open())) return
    // Keeps the displayed balance if the request yields no plan.
    setPlanInfo((await GlobalNetUtils.onRequestUserRemaining()) ?? planInfo)
    // Leaves the old entries visible until the response arrives, unlike a change of tab, which
    // empties the list at once.
    void logic.refreshPlanLogList()
  }
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.usage} />
      <section className={styles.plan} style={{ backgroundImage: `url("${svgUrl('mine_upgrade_bg')}")` }}>
        <p className={styles.balance}>
          <SvgIcon name="mine_free" size={20} />
          {planInfo.userPlanName}
          <i />
          {S.current.credits}: {planInfo.totalCredits}
          <button type="button" onClick={() => void viewPlan()}>
            {S.current.viewPlan}
          </button>
        </p>
        <p className={styles.kinds}>
          <span>
            {S.current.timesensitive} {planInfo.timeSensitiveCredits}
          </span>
          <span>
            {S.current.permanent} {planInfo.addCredits}
          </span>
          <button
            type="button"
            aria-label={S.current.regardingCredits}
            onClick={() => void creditsInfoDialog.open()}
          >
            <SvgIcon name="ic_subscribe_question_icon" size={16} />
          </button>
        </p>
      </section>
      <div className={styles.tabs} role="tablist">
        {[S.current.all, S.current.spent, S.current.earned].map((label, index) => (
          <button
            key={label}
            type="button"
            role="tab"
            aria-selected={index === logic.curTabIndex}
            onClick={() => {
              // Runs the setter, which clears the list and requests the first page, even if this
              // tab is already selected.
              logic.curTabIndex = index
            }}
          >
            {label}
          </button>
        ))}
      </div>
      <RefreshableList
        className={styles.list}
        refreshOnMount
        onRefresh={() => logic.refreshPlanLogList()}
        footerState={logic.footer}
        {...(canLoadMore && {
          // Spreading `false` adds nothing, so the list gets no `onLoadMore` prop at all until
          // loading more makes sense.
          onLoadMore: () => void logic.loadMorePlanLogList(),
        })}
      >
        <ul>
          {logic.list.map((entry, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: log entries have no id, and the list only grows at the end
            <CommonErrorWidget key={index} resetKey={entry}>
              <UsageLogRow entry={entry} />
            </CommonErrorWidget>
          ))}
        </ul>
      </RefreshableList>
    </div>
  )
})

/**
 * The amount comes from the first item of `info`, or is "0" if `info` is missing or empty. The
 * `dateTime` attribute keeps the date as received, while the visible text is formatted.
 */
function UsageLogRow({ entry }: { entry: PlanLogModel }) {
  const { conversation_title: title, log_date: date, log_type: type, info } = entry
  return (
    <li>
      <h2>{title}</h2>
      <strong data-spent={type === 'deduction'}>{info?.[0]?.credits_display ?? '0'}</strong>
      <time dateTime={date}>{formatLogTime(date)}</time>
    </li>
  )
}

/** "2024-05-01 10:00": in UTC if the date has a time zone, otherwise as written. */
const formatLogTime = (date: string): string =>
  parseAsUtc(date)?.toISOString().slice(0, 16).replace('T', ' ') ?? date

const SubscribeUsageDialog = observer(function SubscribeUsageDialog() {
  const learnMore = () => {
    // Has to come first, while the dialog is still the top entry, because `pop` takes no argument
    // that says what to close.
    navigator.pop()
    openUrl({ title: '', url: `${Global.globalBaseUrl}/subscription/faq` })
  }
  return (
    <DialogPage backdropBlur={2}>
      <DialogCard>
        <h2 className={styles.about}>{S.current.regardingCredits}</h2>
        <p className={styles.explanation}>
          {
            S.current
              .newDailyCreditsAreAvailableToAllUsersAndResetEveryDayMonthlySubscriptionCreditsCanBeObtainedViaSubscriptionAndAutomaticallyResetMonthlyBasedOnTheSubscriptionDateOtherCreditsCanBeObtainedThroughTasksPurchasesEtcEachWithDifferentExpirationDatesCreditsMayBeAdjustedDueToProportionalRelationshipsSuchAsTokensButWillNotAffectYourAvailableLimitCreditsAreUsedInTheOrderOfExpirationDatePriorityForOtherDetailsPleaseReferToTheTerms
          }
        </p>
        <button type="button" className={styles.more} onClick={learnMore}>
          {S.current.learnMore}
        </button>
      </DialogCard>
    </DialogPage>
  )
})

/**
 * Declared below the page that opens it. That works because the click handler reads the constant
 * long after the module has been evaluated.
 */
const creditsInfoDialog = page('/SubscribeUsageDialog', () => SubscribeUsageDialog, { kind: 'dialog' })
