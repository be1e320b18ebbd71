import { ask } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { RecaptchaService } from '../../core/RecaptchaService'
import { locator } from '../../core/ServiceLocator'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { sendVerificationCode } from '../../model/person/signInEndpoints'

/** Sends a verification code by email and shows the result as a toast. Returns whether the code was sent. */
export async function sendCodeAndShowToast(
  email: string,
  purpose: 'registration' | 'reset',
): Promise<boolean> {
  const response = await LoadingUtil.showWhile(sendCodeRequest(email, purpose === 'registration'))
  const isSent = response.data?.success === true
  if (isSent) showSuccessToast(response.data?.message ?? '', { duration: 5000 })
  else showFailToast(errorMessageFor(response))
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
