import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { signInByEmail } from '../../src/model/person/signInEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { servePublic } from '../serve'
import { createSessionResponse } from './createSessionResponse'
import { RateLimiter } from './RateLimiter'

export function passwordSignInRoutes(backend: Backend): void {
  const { accounts } = backend
  const [maxWrongPasswords, windowMinutes] = [10, 10]
  const loginLimiter = new RateLimiter(maxWrongPasswords, windowMinutes)

  servePublic(backend, signInByEmail, ({ email, password }, { request }) => {
    const wrongCredentials = new HttpError(401, 'Wrong email or password. Please try again.')
    // Reject invalid addresses first, because the limiter keeps its keys in memory, however long they are.
    if (!isValidEmail(email.trim())) throw wrongCredentials
    const account = accounts.byEmail(email)
    // Counts per IP address, so that nobody can lock another user's account, and per password, so that a reset starts
    // over.
    const key = `${request.ip} ${email.trim().toLowerCase()} ${account?.passwordHash}`
    loginLimiter.countAttemptOrThrow(key)
    if (!account || !accounts.verifyPassword(account, password)) throw wrongCredentials
    loginLimiter.reset(key)
    return createSessionResponse(accounts, account)
  })
}
