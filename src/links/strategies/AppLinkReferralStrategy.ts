import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isAnswered } from '../../core/api/isAnswered'
import { showFailToast } from '../../core/feedback/toastUtil'
import { decoded } from '../../core/format/decoded'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { failureText } from '../../l10n/failureText'
import { S } from '../../l10n/S'
import { InvitationCenterLogic } from '../../membership/InvitationCenterLogic'
import { redeemInvitationCode } from '../../model/referral/referralCalls'
import { appLinks } from '../../platform/appLinks/appLinks'
import { invitationCenterPage } from '../../routes/pages'
import { OverlayClaimCreditsManager } from '../../user/plan/OverlayClaimCreditsManager'
import { pathOf } from './pathOf'

/**
 * Links with which friends invite into the app: their code is redeemed, and the referral centre opens. One that couldn't
 * be redeemed is repeated with the next home page, where only news are told.
 */
export async function followReferral(link: string, { isRepeated = false } = {}): Promise<void> {
  const code = /\/referral\/([^/]*)/.exec(pathOf(link))?.[1]
  if (code === undefined) return
  const isAwaited = navigator.awaitHere()
  const told = isRepeated ? appLinks.unredeemed?.told : undefined
  const refusal = await redeem(decoded(code), told)
  // A session that has ended shows the sign-in page. The link comes again after it.
  if (!locator.find(ApiProvider).token) return
  if (refusal && refusal === told) return
  appLinks.unredeemed = refusal ? { link, told: refusal } : undefined
  if (refusal) showFailToast(refusal)
  if (navigator.top?.name === invitationCenterPage.name) {
    if (refusal === undefined) void locator.maybeFind(InvitationCenterLogic)?.requestInvitationData()
  } else if (isAwaited()) void invitationCenterPage.open()
}

/**
 * Says why it was refused, with no words where there is nothing to say. No answer changes nothing of what was told
 * before.
 */
async function redeem(code: string, told: string | undefined): Promise<string | undefined> {
  if (['', '.', '..'].includes(code)) return ''
  const reply = await ask(redeemInvitationCode, { code })
  const { status, answer } = reply
  if (answer?.success) {
    OverlayClaimCreditsManager.show(String(answer.l1_credits ?? 0), 'invitation')
    return undefined
  }
  if (answer) return S.current.verificationFailed
  if (status === 401) return ''
  if (told && !isAnswered(reply)) return told
  return status ? S.current.pleaseEnterAValidInvitationCode : failureText(reply)
}
