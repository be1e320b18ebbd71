import { mockSignUpPage } from '../pages'
import { emailField, passwordField } from './fields'
import { MockForm } from './MockForm'

export function AuthLoginPage() {
  return (
    <MockForm
      title="登录"
      fields={[emailField, passwordField]}
      onValidSubmit={() => console.debug('The sign-in form is valid.')}
      secondaryButtonText="没有账号？去注册"
      onSecondaryClick={() => mockSignUpPage.openReplacingTop()}
    />
  )
}
