import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { signInByEmail } from '../../src/model/person/signInCalls'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { servePublic } from '../serve'
import { loginReply } from './loginReply'
import { RateLimiter } from './RateLimiter'

export function signInRoutes(backend: Backend): void {
  const { accounts } = backend
  const [maxWrongPasswords, windowMinutes] = [10, 10]
  const loginLimiter = new RateLimiter(maxWrongPasswords, windowMinutes)

  servePublic(backend, signInByEmail, ({ email, password }, { request }) => {
    const wrongCredentials = new Refusal(401, 'Wrong email or password. Please try again.')
    // The limiter would keep these keys in memory, however long they are.
    if (!isValidEmail(email.trim())) throw wrongCredentials
    const account = accounts.byEmail(email)
    // Counts per IP address, so that nobody can lock another user's account, and per password, so that a reset starts
    // over.
    const key = `${request.ip} ${email.trim().toLowerCase()} ${account?.passwordHash}`
    loginLimiter.countAttempt(key)
    if (!account || !accounts.verifyPassword(account, password)) throw wrongCredentials
    loginLimiter.reset(key)
    return loginReply(accounts, account)
  })
}
