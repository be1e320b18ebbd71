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

/** Where friends are invited: the user's code and link, what they have earned, and the reward for a friend's code. */
export const InvitationCenterPage = observer(function InvitationCenterPage({
  action,
}: {
  action?: InvitationCenterPageAction
}) {
  const [logic] = useState(() => locator.maybeFind(InvitationCenterLogic) ?? new InvitationCenterLogic())
  const [history] = useState(() => new InvitationHistoryLogic())

  useEffect(() => {
    const isFirst = !locator.isRegistered(InvitationCenterLogic)
    locator.put(InvitationCenterLogic, () => logic)
    void logic.requestInvitationData()
    return () => {
      if (isFirst) locator.delete(InvitationCenterLogic)
    }
  }, [logic])
  // Opened without a network, there may be no code to share yet.
  useRetryWhenOnline(() => void logic.requestInvitationData())

  useEffect(() => {
    const carryOut = (wanted: InvitationCenterPageAction) => {
      if (wanted === InvitationCenterPageAction.showInvitationHistory) showHistory(history)
    }
    if (action) carryOut(action)
    return eventBus.on(InvitationCenterPageAction, carryOut)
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

/** It shows what it had at once, and what is new when it comes. */
function showHistory(history: InvitationHistoryLogic): void {
  void history.refreshInvitationList()
  if (!invitationHistoryDialog.isOpen) void invitationHistoryDialog.open({ logic: history })
}

const Invitation = observer(function Invitation({ logic }: { logic: InvitationCenterLogic }) {
  const code = logic.code?.code ?? ''
  const link = code && `${Global.globalBaseUrl}/referral/${encodeURIComponent(code)}`

  const copy = async (text: string, event: AnalyticEvent) => {
    if (!text) return
    trackEvent(event)
    if (await clipboard.write(text)) showCopiedSuccessToast(S.current.copied)
  }
  const share = async () => {
    if (!link) return
    const text =
      S.current.yourFriendInvitesYouToEarnPointsTogetherJoinZorviAndExploreTheAiWorldClickToJoinLink(link)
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

const Earnings = observer(function Earned({
  logic,
  onOpenHistory,
}: {
  logic: InvitationCenterLogic
  onOpenHistory: () => void
}) {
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

/** What the user gets for having come by a friend's invitation, once. */
const Reward = observer(function Reward({ logic }: { logic: InvitationCenterLogic }) {
  const { status, last_claim_at: end } = logic.stat ?? {}
  const isClaimable = status === 'claimable'
  const claim = () => {
    trackEvent(AnalyticEvent.invitationClaimClick)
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
          {end}
        </span>
      </span>
      <span className={styles.status}>{getReferralRewardStateDesc(status)}</span>
    </button>
  )
})

function getReferralRewardStateDesc(status: string | undefined): string {
  if (status === 'claimed') return S.current.claimed
  return status === 'overdue' ? S.current.expired : S.current.claim
}
