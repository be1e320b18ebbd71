import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { isWeakPassword } from '../../src/account/credentials/isWeakPassword'
import type { Backend } from '../Backend'
import { imUserId } from '../messaging/credentials'
import { onlyHere } from '../onlyHere'
import { Refusal } from '../Refusal'
import { email, objectOf, text } from '../schemas'
import { loginReply } from './loginReply'
import { VerificationCodes } from './VerificationCodes'

interface NewPassword {
  email: string
  verification_code: string
}

/** Proving one's address, and what that allows: a new account, or a new password. */
export function registrationRoutes({ app, accounts, messaging, store }: Backend): void {
  const codes = new VerificationCodes(store)

  app.post<{ Body: { email: string; is_registry: boolean } }>(
    '/api/validation/code/send',
    { schema: { body: objectOf({ email, is_registry: { type: 'boolean' } }) } },
    async ({ body }) => {
      if (!isValidEmail(body.email)) throw new Refusal(400, 'This is not an email address.')
      const isKnown = accounts.byEmail(body.email) !== undefined
      if (body.is_registry && isKnown) {
        throw new Refusal(409, 'This email address already has an account. Please sign in.')
      }
      if (!body.is_registry && !isKnown) {
        throw new Refusal(404, 'There is no account with this email address.')
      }
      codes.send(body.email)
      return { success: true, message: 'We have sent you a verification code.' }
    },
  )

  app.post<{ Body: NewPassword & { password: string } }>(
    '/api/auth/register',
    { schema: { body: objectOf({ email, password: text, verification_code: text }) } },
    async ({ body }, reply) => {
      checkPassword(body.password)
      if (accounts.byEmail(body.email)) {
        throw new Refusal(409, 'This email address already has an account. Please sign in.')
      }
      codes.redeem(body.email, body.verification_code)
      const account = accounts.create(body.email, body.password)
      return reply.status(201).send({ ...loginReply(accounts, account, true), id: account.id })
    },
  )

  app.post<{ Body: NewPassword & { new_password: string } }>(
    '/api/auth/update_password',
    { schema: { body: objectOf({ email, new_password: text, verification_code: text }) } },
    async ({ body }) => {
      checkPassword(body.new_password)
      codes.redeem(body.email, body.verification_code)
      const account = accounts.byEmail(body.email)
      if (!account) throw new Refusal(404, 'There is no account with this email address.')
      accounts.setPassword(account, body.new_password)
      messaging.signOut(imUserId(account.id))
      return { success: true, message: 'Your password has been changed.' }
    },
  )

  app.get<{ Querystring: { email: string } }>(
    '/dev/verification-code',
    { schema: { querystring: objectOf({ email }) } },
    async ({ query, ip }) => {
      onlyHere(ip)
      return { code: codes.lastFor(query.email) ?? null }
    },
  )
}

function checkPassword(password: string): void {
  if (isWeakPassword(password)) throw new Refusal(400, 'The password must have 6 to 16 characters.')
}
