import { ask } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { RecaptchaService } from '../../core/RecaptchaService'
import { locator } from '../../core/ServiceLocator'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { sendVerificationCode } from '../../model/person/signInCalls'

/** Has a verification code mailed and tells the user how it went. True when the code is on its way. */
export async function requestVerificationCode(
  email: string,
  purpose: 'registration' | 'reset',
): Promise<boolean> {
  const reply = await LoadingUtil.showWhile(sendCodeRequest(email, purpose === 'registration'))
  const isSent = reply.data?.success === true
  if (isSent) showSuccessToast(reply.data?.message ?? '')
  else showFailToast(errorMessageFor(reply))
  return isSent
}

async function sendCodeRequest(email: string, is_registry: boolean) {
  const token = await locator.find(RecaptchaService).executeInvisibleVerification()
  return ask(sendVerificationCode, {
    email,
    is_registry,
    ...(token && { google_recaptcha_token: token }),
  })
}
