import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isRetryable } from '../../core/api/isRetryable'
import { showFailToast } from '../../core/feedback/toastUtil'
import { safeDecodeUriComponent } from '../../core/format/safeDecodeUriComponent'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import { InvitationCenterLogic } from '../../membership/InvitationCenterLogic'
import { redeemInvitationCode } from '../../model/referral/referralEndpoints'
import { appLinks } from '../../platform/appLinks/appLinks'
import { referralPage } from '../../routes/pages'
import { OverlayClaimCreditsManager } from '../../user/plan/OverlayClaimCreditsManager'
import { linkPath } from './linkPath'

/**
 * Referral links from friends: redeems the code and opens the referral center. A code that couldn't be redeemed is
 * retried whenever the home page opens, which only reports new results.
 */
export async function followReferralLink(link: string, { isFromEarlierSession = false } = {}): Promise<void> {
  const code = /\/referral\/([^/]*)/.exec(linkPath(link))?.[1]
  if (code === undefined) return
  const isStillHere = navigator.createStillHereCheck()
  const lastError = isFromEarlierSession ? appLinks.unredeemedReferral?.told : undefined
  const error = await redeemCode(safeDecodeUriComponent(code), lastError)
  // An expired session has opened the sign-in page. The link is followed again after that.
  if (!locator.find(ApiProvider).token) return
  if (error && error === lastError) return
  appLinks.unredeemedReferral = error ? { link, told: error } : undefined
  if (error) showFailToast(error)
  const isRedeemed = error === undefined
  if (navigator.top?.name === referralPage.name) {
    if (isRedeemed) void locator.maybeFind(InvitationCenterLogic)?.requestInvitationData()
  } else if (isStillHere()) void referralPage.open()
}

/**
 * Returns undefined if the code was redeemed, otherwise the error message, which is empty if there is nothing to say.
 * Without a response, the last error message still applies.
 */
async function redeemCode(code: string, lastError: string | undefined): Promise<string | undefined> {
  // An empty text or dots would change the path of the request.
  if (['', '.', '..'].includes(code)) return ''
  const response = await ask(redeemInvitationCode, { code })
  const { status, data } = response
  if (data?.success) {
    OverlayClaimCreditsManager.show(String(data.l1_credits ?? 0), 'invitation')
    return undefined
  }
  if (data) return S.current.verificationFailed
  if (status === 401) return ''
  if (lastError && isRetryable(response)) return lastError
  return status ? S.current.pleaseEnterAValidInvitationCode : errorMessageFor(response)
}
