/*
 * Shows the user's invitation code and link, the totals earned and the state of the reward for a
 * friend's code. `InvitationCenterLogic` holds this data and is registered in the locator while
 * the page is open, so that the sheet for entering a code can update the reward after a
 * redemption. The history has its own logic, which the page keeps, so entries loaded once are
 * still there when the dialog is opened again. The dialog opens from the button, from the page's
 * `action` or from an event on the bus.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { eventBus } from '../../core/EventBus'
import { Global } from '../../core/environment/Global'
import { showCopiedSuccessToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { clipboard } from '../../platform/clipboard/clipboard'
import { shareOrFallback } from '../../platform/share/shareOrFallback'
import { InvitationCenterPageAction } from '../../routes/InvitationCenterPageAction'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { InvitationCenterLogic } from '../InvitationCenterLogic'
import styles from './InvitationCenterPage.module.css'
import { invitationCodeBottomSheet } from './InvitationCodeBottomSheet'
import { invitationHistoryDialog } from './InvitationHistoryDialog'
import { InvitationHistoryLogic } from './InvitationHistoryLogic'
import { InvitationInput } from './InvitationInput'
import { Milestones } from './Milestones'

const trackEvent = (event: AnalyticEvent) => locator.find(AnalyticsManager).event(event)

/** Referral page with the user's code and link, the credits earned so far, and the reward for a friend's code. */
export const InvitationCenterPage = observer(function InvitationCenterPage({
  action,
}: {
  action?: InvitationCenterPageAction
}) {
  // Reuses a registered logic, so the page shares its state with whoever registered it. Otherwise
  // the page creates its own.
  const [logic] = useState(() => locator.maybeFind(InvitationCenterLogic) ?? new InvitationCenterLogic())
  const [history] = useState(() => new InvitationHistoryLogic())

  useEffect(() => {
    // Has to be read before `put` registers the logic. It records whether this page is responsible
    // for removing it again.
    const isRegisteredHere = !locator.isRegistered(InvitationCenterLogic)
    // `InvitationCodeLogic` looks the logic up here after redeeming a code, to update the reward
    // on this page.
    locator.put(InvitationCenterLogic, () => logic)
    void logic.requestInvitationData()
    return () => {
      // A logic that was registered before the page opened stays registered, because others may
      // still use it.
      if (isRegisteredHere) locator.delete(InvitationCenterLogic)
    }
  }, [logic])
  // If the page was opened offline, the code may still be missing.
  useRetryWhenOnline(() => void logic.requestInvitationData())

  useEffect(() => {
    // Handles both ways to request an action: the prop when the page opens, and the event bus
    // while it is already open.
    const runAction = (requestedAction: InvitationCenterPageAction) => {
      if (requestedAction === InvitationCenterPageAction.showInvitationHistory) showHistory(history)
    }
    if (action) runAction(action)
    // React calls the returned function as cleanup when the action changes or the page closes,
    // which ends the subscription.
    return eventBus.on(InvitationCenterPageAction, runAction)
  }, [action, history])

  return (
    <div className={styles.page} style={{ backgroundImage: `url("${svgUrl('invite_bg')}")` }}>
      <ComAppBar />
      <div className={styles.content}>
        <header className={styles.hero}>
          <img src={svgUrl('invite_star')} alt="" />
          <h1>{S.current.inviteToGetCredits}</h1>
          <p>
            {S.current.shareYourInvitationLinkWithFriendsToGetCountCreditsEach(
              logic.config?.l1_credits ?? '',
            )}
          </p>
        </header>
        <div className={styles.card}>
          <Invitation logic={logic} />
          <Milestones milestones={logic.milestones} />
          <Earnings logic={logic} onOpenHistory={() => showHistory(history)} />
          <Reward logic={logic} />
        </div>
      </div>
    </div>
  )
})

/** Shows known entries immediately and refreshes them. */
function showHistory(history: InvitationHistoryLogic): void {
  // Not awaited, so the dialog opens without waiting for the request. The dialog gets the same
  // logic object that is being refreshed.
  void history.refreshInvitationList()
  // An action can arrive while the dialog is open. The list is refreshed then, but no second
  // dialog is opened.
  if (!invitationHistoryDialog.isOpen) void invitationHistoryDialog.open({ logic: history })
}

const Invitation = observer(function Invitation({ logic }: { logic: InvitationCenterLogic }) {
  // Empty until the code has loaded. The link is then empty too, instead of a URL that ends
  // without a code, and both fields show their placeholders.
  const code = logic.code?.code ?? ''
  const link = code && `${Global.globalBaseUrl}/referral/${encodeURIComponent(code)}`

  const copy = async (text: string, event: AnalyticEvent) => {
    // Tapping an empty field neither copies nor counts as a copy in the analytics.
    if (!text) return
    trackEvent(event)
    // The message appears only if the clipboard accepted the text.
    if (await clipboard.write(text)) showCopiedSuccessToast(S.current.copied)
  }
  const share = async () => {
    if (!link) return
    const text =
      S.current.yourFriendInvitesYouToEarnPointsTogetherJoinZorviAndExploreTheAiWorldClickToJoinLink(link)
    // The fallback copies the whole message including the link, whereas a tap on the link field
    // copies the link alone.
    await shareOrFallback({ text }, async () => {
      if (await clipboard.write(text)) showCopiedSuccessToast(S.current.copied)
    })
  }
  return (
    <>
      <section>
        <h2>{S.current.shareYourInvitationLink}</h2>
        <div className={styles.link}>
          <InvitationInput
            text={link}
            placeholder={S.current.yourInvitationLink}
            onTap={() => void copy(link, AnalyticEvent.invitationCopyLink)}
          />
          <button
            type="button"
            className={styles.share}
            aria-label={S.current.share}
            disabled={!link}
            onClick={() => void share()}
          >
            <SvgIcon name="ic_chart_top_share" size={22} />
          </button>
        </div>
      </section>
      <section>
        <h2>{S.current.shareYourInvitationCode}</h2>
        <InvitationInput
          text={code}
          placeholder={S.current.yourInvitationCode}
          isCode
          onTap={() => void copy(code, AnalyticEvent.invitationCopyCode)}
        />
      </section>
    </>
  )
})

const Earnings = observer(function Earnings({
  logic,
  onOpenHistory,
}: {
  logic: InvitationCenterLogic
  onOpenHistory: () => void
}) {
  // Both totals read 0 until the statistics have loaded, and `data-earned` is false for them.
  const { total_credits_sum: credits = 0, total_invitee_count: friends = 0 } = logic.stat ?? {}
  return (
    <section>
      <h2 className={styles.divided}>{S.current.invitationHistory}</h2>
      <div className={styles.totals}>
        <p data-earned={credits > 0}>
          <strong>{credits}</strong>
          {S.current.credits}
        </p>
        <p data-earned={friends > 0}>
          <strong>{friends}</strong>
          {S.current.referrals}
        </p>
        <img src={svgUrl('invite_people')} alt="" />
      </div>
      <button
        type="button"
        className={styles.history}
        onClick={() => {
          // Tracked here and not in `showHistory`, so only taps on the button are counted, not
          // openings through an action.
          trackEvent(AnalyticEvent.invitationHistory)
          onOpenHistory()
        }}
      >
        {S.current.invitationHistory}
        <SvgIcon name="icon_arrow_right" size={16} />
      </button>
    </section>
  )
})

/** One-time reward for users who were invited by a friend. */
const Reward = observer(function Reward({ logic }: { logic: InvitationCenterLogic }) {
  const { status, last_claim_at: expirationDate } = logic.stat ?? {}
  // Also false while the status is unknown, so the button stays disabled until the statistics have
  // loaded.
  const isClaimable = status === 'claimable'
  const claim = () => {
    trackEvent(AnalyticEvent.invitationClaimClick)
    // The result of the sheet isn't needed here: its logic updates the reward through the locator,
    // and this observer then renders the new status.
    void invitationCodeBottomSheet.open()
  }
  return (
    <button type="button" className={styles.reward} disabled={!isClaimable} onClick={claim}>
      <span className={styles.about}>
        <span className={styles.from}>{S.current.referralRewardFromAFriend}</span>
        <span className={styles.gift}>
          <SvgIcon name="invite_gift" size={24} />+{logic.config?.l1_credits}
        </span>
        <span className={styles.until}>
          {S.current.expirationDate}
          <br />
          {expirationDate}
        </span>
      </span>
      <span className={styles.status}>{getReferralRewardStateDesc(status)}</span>
    </button>
  )
})

/**
 * Only claimed and overdue rewards have their own text. Any other status, including undefined
 * before the statistics have loaded, gets the claim text.
 */
function getReferralRewardStateDesc(status: string | undefined): string {
  if (status === 'claimed') return S.current.claimed
  return status === 'overdue' ? S.current.expired : S.current.claim
}
