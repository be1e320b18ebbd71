/*
 * Handles sign-up and password reset, both of which rest on a code sent to the email address. A
 * client first asks for a code, then sends it back with the new password, and the shared
 * VerificationCodes object ties the two requests together. The is_registry flag decides whether
 * the address must be free or already have an account.
 */
import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { isWeakPassword } from '../../src/account/credentials/isWeakPassword'
import { call } from '../../src/core/api/call'
import { text } from '../../src/core/json/Codec'
import { registerAccount, sendVerificationCode, updatePassword } from '../../src/model/person/signInCalls'
import type { Backend } from '../Backend'
import { imUserId } from '../messaging/credentials'
import { onlyHere } from '../onlyHere'
import { Refusal } from '../Refusal'
import { serveAnybody } from '../serve'
import { loginReply } from './loginReply'
import { VerificationCodes } from './VerificationCodes'

const getLastCode = call('GET', '/dev/verification-code', { email: text })

/** Proving one's address, and what that allows: a new account, or a new password. */
export function registrationRoutes(backend: Backend): void {
  const { accounts, messaging, store } = backend
  const codes = new VerificationCodes(store)
  // Registered once at startup, so that a changed password also ends the user's messaging
  // sessions.
  accounts.onNewPassword((userId) => messaging.signOut(imUserId(userId)))

  serveAnybody(backend, sendVerificationCode, ({ email, is_registry }) => {
    if (!isValidEmail(email))
      throw new Refusal(400, 'That doesn’t look like an email address. Please check it.')
    const isKnown = accounts.byEmail(email) !== undefined
    if (is_registry) accounts.checkMayJoin(email)
    if (is_registry && isKnown) {
      throw new Refusal(409, 'There’s already an account with this email. Please sign in.')
    }
    // For a reset the account has to exist, the reverse of the check above.
    if (!is_registry && !isKnown) {
      throw new Refusal(404, 'There’s no account with this email. Check the address or sign up.')
    }
    codes.send(email)
    return { success: true, message: 'We’ve sent you a verification code.' }
  })

  serveAnybody(backend, registerAccount, ({ email, password, verification_code }) => {
    checkPassword(password)
    // Checked again, because an account may have been created since the code was sent.
    if (accounts.byEmail(email)) {
      throw new Refusal(409, 'There’s already an account with this email. Please sign in.')
    }
    accounts.checkMayJoin(email)
    // The result isn't used, so only an exception from redeem keeps the account from being
    // created.
    codes.redeem(email, verification_code)
    const account = accounts.create(email, password)
    // This endpoint's reply calls the field id, so user_id is renamed and the rest passes through
    // unchanged.
    const { user_id: id, ...login } = loginReply(accounts, account, true)
    return { ...login, id }
  })

  serveAnybody(backend, updatePassword, ({ email, new_password, verification_code }) => {
    checkPassword(new_password)
    // Comes before the account lookup, so the 404 below is reached only with an accepted code.
    codes.redeem(email, verification_code)
    const account = accounts.byEmail(email)
    if (!account) throw new Refusal(404, 'There’s no account with this email. Check the address or sign up.')
    accounts.setPassword(account, new_password)
    return { success: true, message: 'Your password has been changed.' }
  })

  serveAnybody(backend, getLastCode, ({ email }, { request }) => {
    // Must precede the lookup, since the reply contains the code itself.
    onlyHere(request)
    // Null says that there's no code; undefined would vanish from the JSON.
    return { code: codes.lastFor(email) ?? null }
  })
}

function checkPassword(password: string): void {
  // Throws instead of returning a result, so callers can simply run it first, before a code is
  // redeemed.
  if (isWeakPassword(password)) throw new Refusal(400, 'Your password needs to be 6 to 16 characters long.')
}
