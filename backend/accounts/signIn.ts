import type { Backend } from '../Backend'
import { Refusal } from '../Backend'

const credentials = {
  type: 'object',
  required: ['email', 'password'],
  properties: { email: { type: 'string', maxLength: 320 }, password: { type: 'string', maxLength: 200 } },
} as const

export function signInRoutes({ app, accounts }: Backend): void {
  app.post<{ Body: { email: string; password: string } }>(
    '/api/auth/token_by_email',
    { schema: { body: credentials } },
    async ({ body }) => {
      const account = accounts.byEmail(body.email)
      if (!account || !accounts.isPassword(account, body.password)) {
        throw new Refusal(401, 'The email address or the password is wrong.')
      }
      return {
        access_token: accounts.signIn(account),
        token_type: 'bearer',
        new_account: false,
        sign_type: 'sign_in',
        default_page: 'chat',
        user_id: account.id,
      }
    },
  )
}
