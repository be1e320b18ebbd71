import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { showFailToast } from '../../core/feedback/toastUtil'
import { decoded } from '../../core/format/decoded'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { failureText } from '../../l10n/failureText'
import { S } from '../../l10n/S'
import { InvitationCenterLogic } from '../../membership/InvitationCenterLogic'
import { redeemInvitationCode } from '../../model/referral/referralCalls'
import { invitationCenterPage } from '../../routes/pages'
import { OverlayClaimCreditsManager } from '../../user/plan/OverlayClaimCreditsManager'
import { pathOf } from './pathOf'

/** Links with which friends invite into the app: their code is redeemed, and the referral centre opens. */
export async function followReferral(link: string): Promise<void> {
  const code = /\/referral\/([^/]*)/.exec(pathOf(link))?.[1]
  if (code === undefined) return
  const wasRedeemed = await redeem(decoded(code))
  // A session that has ended shows the sign-in page. The link comes again after it.
  if (!locator.find(ApiProvider).token) return
  if (navigator.top?.name !== invitationCenterPage.name) void invitationCenterPage.open()
  else if (wasRedeemed) void locator.maybeFind(InvitationCenterLogic)?.requestInvitationData()
}

async function redeem(code: string): Promise<boolean> {
  if (['', '.', '..'].includes(code)) return false
  const reply = await ask(redeemInvitationCode, { code })
  const { status, answer } = reply
  if (answer?.success) {
    OverlayClaimCreditsManager.show(String(answer.l1_credits ?? 0), 'invitation')
    return true
  }
  if (status === 200 && answer) showFailToast(S.current.verificationFailed)
  else if (status !== 401) {
    showFailToast(status ? S.current.pleaseEnterAValidInvitationCode : failureText(reply))
  }
  return false
}
