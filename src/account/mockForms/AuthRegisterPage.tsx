import { mockSignInPage } from '../pages'
import { emailField, passwordField, usernameField } from './fields'
import { MockForm } from './MockForm'

export function AuthRegisterPage() {
  return (
    <MockForm
      title="注册"
      fields={[usernameField, emailField, passwordField]}
      onValidSubmit={() => console.debug('The registration form is valid.')}
      secondaryButtonText="已有账号？去登录"
      onSecondaryClick={() => mockSignInPage.openReplacingTop()}
    />
  )
}
