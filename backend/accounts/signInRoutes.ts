import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { signInByEmail } from '../../src/model/person/signInCalls'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { servePublic } from '../serve'
import { loginReply } from './loginReply'
import { RateLimiter } from './RateLimiter'

export function signInRoutes(backend: Backend): void {
  const { accounts } = backend
  const wrongPasswords = new RateLimiter(10, 10)

  servePublic(backend, signInByEmail, ({ email, password }, { request }) => {
    const wrong = new Refusal(401, 'Wrong email or password. Please try again.')
    // Nobody has it, and however long it is, it would be remembered.
    if (!isValidEmail(email.trim())) throw wrong
    const account = accounts.byEmail(email)
    // By sender as well: nobody can lock another person's account. What was tried before a reset no longer counts.
    const key = `${request.ip} ${email.trim().toLowerCase()} ${account?.passwordHash}`
    wrongPasswords.countAttempt(key)
    if (!account || !accounts.verifyPassword(account, password)) throw wrong
    wrongPasswords.reset(key)
    return loginReply(accounts, account)
  })
}
