import { plainSignUpPage } from '../pages'
import { emailField, passwordField } from './fields'
import { PlainForm } from './PlainForm'

export function AuthLoginPage() {
  return (
    <PlainForm
      title="登录"
      fields={[emailField, passwordField]}
      onValidSubmit={() => console.debug('The sign-in form is valid.')}
      secondaryButtonText="没有账号？去注册"
      onSecondaryClick={() => plainSignUpPage.openReplacingTop()}
    />
  )
}
