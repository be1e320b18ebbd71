import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { email, objectOf, text } from '../schemas'
import { loginReply } from './loginReply'
import { TryLimit } from './TryLimit'

export function signInRoutes({ app, accounts }: Backend): void {
  const wrongPasswords = new TryLimit(10, 10)

  app.post<{ Body: { email: string; password: string } }>(
    '/api/auth/token_by_email',
    { schema: { body: objectOf({ email, password: text }) } },
    async ({ body, ip }) => {
      // By sender as well: nobody can lock another person's account.
      const key = `${ip} ${body.email.trim().toLowerCase()}`
      wrongPasswords.count(key)
      const account = accounts.byEmail(body.email)
      if (!account || !accounts.isPassword(account, body.password)) {
        throw new Refusal(401, 'The email address or the password is wrong.')
      }
      wrongPasswords.forget(key)
      return loginReply(accounts, account)
    },
  )
}
