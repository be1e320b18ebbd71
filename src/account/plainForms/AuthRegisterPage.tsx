import { plainSignInPage } from '../pages'
import { emailField, passwordField, usernameField } from './fields'
import { PlainForm } from './PlainForm'

export function AuthRegisterPage() {
  return (
    <PlainForm
      title="注册"
      fields={[usernameField, emailField, passwordField]}
      onValidSubmit={() => console.debug('The registration form is valid.')}
      secondaryButtonText="已有账号？去登录"
      onSecondaryClick={() => plainSignInPage.openReplacingTop()}
    />
  )
}
