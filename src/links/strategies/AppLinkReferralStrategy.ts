import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isFinalResponse } from '../../core/api/isFinalResponse'
import { showFailToast } from '../../core/feedback/toastUtil'
import { safeDecodeUri } from '../../core/format/safeDecodeUri'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import { InvitationCenterLogic } from '../../membership/InvitationCenterLogic'
import { redeemInvitationCode } from '../../model/referral/referralCalls'
import { appLinks } from '../../platform/appLinks/appLinks'
import { invitationCenterPage } from '../../routes/pages'
import { OverlayClaimCreditsManager } from '../../user/plan/OverlayClaimCreditsManager'
import { linkPath } from './linkPath'

/**
 * Links with which friends invite into the app: their code is redeemed, and the referral centre opens. One that couldn't
 * be redeemed is repeated with the next home page, where only news are told.
 */
export async function followReferralLink(link: string, { isRepeated = false } = {}): Promise<void> {
  const code = /\/referral\/([^/]*)/.exec(linkPath(link))?.[1]
  if (code === undefined) return
  const isAwaited = navigator.createStillHereCheck()
  const told = isRepeated ? appLinks.unredeemedReferral?.told : undefined
  const refusal = await redeemCode(safeDecodeUri(code), told)
  // A session that has ended shows the sign-in page. The link comes again after it.
  if (!locator.find(ApiProvider).token) return
  if (refusal && refusal === told) return
  appLinks.unredeemedReferral = refusal ? { link, told: refusal } : undefined
  if (refusal) showFailToast(refusal)
  if (navigator.top?.name === invitationCenterPage.name) {
    if (refusal === undefined) void locator.maybeFind(InvitationCenterLogic)?.requestInvitationData()
  } else if (isAwaited()) void invitationCenterPage.open()
}

/**
 * Says why it was refused, with no words where there is nothing to say. No answer changes nothing of what was told
 * before.
 */
async function redeemCode(code: string, told: string | undefined): Promise<string | undefined> {
  if (['', '.', '..'].includes(code)) return ''
  const reply = await ask(redeemInvitationCode, { code })
  const { status, data } = reply
  if (data?.success) {
    OverlayClaimCreditsManager.show(String(data.l1_credits ?? 0), 'invitation')
    return undefined
  }
  if (data) return S.current.verificationFailed
  if (status === 401) return ''
  if (told && !isFinalResponse(reply)) return told
  return status ? S.current.pleaseEnterAValidInvitationCode : errorMessageFor(reply)
}
