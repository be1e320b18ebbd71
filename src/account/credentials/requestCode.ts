import { ask } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { RecaptchaService } from '../../core/RecaptchaService'
import { locator } from '../../core/ServiceLocator'
import { failureText } from '../../l10n/failureText'
import { sendVerificationCode } from '../../model/person/signInCalls'

/** Has a verification code mailed and tells the user how it went. True when the code is on its way. */
export async function requestCode(email: string, purpose: 'registration' | 'reset'): Promise<boolean> {
  const reply = await LoadingUtil.during(askForCode(email, purpose === 'registration'))
  const isSent = reply.answer?.success === true
  if (isSent) showSuccessToast(reply.answer?.message ?? '')
  else showFailToast(failureText(reply))
  return isSent
}

async function askForCode(email: string, is_registry: boolean) {
  const token = await locator.find(RecaptchaService).executeInvisibleVerification()
  return ask(sendVerificationCode, {
    email,
    is_registry,
    ...(token && { google_recaptcha_token: token }),
  })
}
