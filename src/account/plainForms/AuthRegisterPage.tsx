import { authLoginPage } from '../pages'
import { emailField, passwordField, usernameField } from './fields'
import { PlainForm } from './PlainForm'

export function AuthRegisterPage() {
  return (
    <PlainForm
      title="注册"
      fields={[usernameField, emailField, passwordField]}
      onValid={({ email, username }) => console.log(`注册用户: ${JSON.stringify({ email, username })}`)}
      otherText="已有账号？去登录"
      onOther={() => authLoginPage.openInstead()}
    />
  )
}
