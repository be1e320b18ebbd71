/*
 * Imitates Google sign-in for local use, from the account page to the finished session. The page
 * posts a chosen email address and gets a short-lived token, which the sign-in endpoint then
 * exchanges for a session, creating the account if needed. Both endpoints share one in-memory map
 * of tokens, so a token has to be issued by the same running process that redeems it.
 */
import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { endpoint } from '../../src/core/api/endpoint'
import { text } from '../../src/core/json/Codec'
import { signInByGoogle } from '../../src/model/person/signInEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { requireLocalRequest } from '../requireLocalRequest'
import { servePublic } from '../serve'
import { languageFromHeaders, translatePage } from '../translate'
import { createSessionResponse } from './createSessionResponse'
import { demoAccounts } from './demoAccounts'

const createGoogleToken = endpoint('POST', '/dev/google/token', { email: text })
/**
 * Five minutes, 300,000 ms.
 */
const tokenTtlMs = 5 * 60_000

/**
 * Resolves against this module, not the working directory, and reads the file anew on each call.
 */
const readPageFile = (name: string) => readFileSync(new URL(`./google/${name}`, import.meta.url), 'utf8')

/** Fake Google sign-in with a page for choosing an account. */
export function fakeGoogleSignInRoutes(backend: Backend): void {
  const { app, accounts } = backend
  const tokens = new Map<string, { email: string; expiresAt: number }>()

  // The hl parameter is spread last, so it takes the place of an x-user-language header.
  app.get<{ Querystring: { hl?: string } }>('/dev/google', async ({ query, headers }, reply) =>
    reply
      .type('text/html')
      .send(
        translatePage(languageFromHeaders({ ...headers, 'x-user-language': query.hl }), accountChooserPage()),
      ),
  )
  app.get('/dev/google/chooser.css', async (_request, reply) =>
    reply.type('text/css').send(readPageFile('chooser.css')),
  )
  app.get('/dev/google/chooser.js', async (_request, reply) =>
    reply.type('text/javascript').send(readPageFile('chooser.js')),
  )

  servePublic(backend, createGoogleToken, ({ email }, { request }) => {
    // Has to run first, because the code below issues a token for any valid address without asking
    // for proof of ownership.
    requireLocalRequest(request)
    if (!isValidEmail(email))
      throw new HttpError(400, 'That doesn’t look like an email address. Please check it.')
    const token = randomBytes(24).toString('base64url')
    // A token issued at 12:00:00 is accepted up to 12:05:00.
    tokens.set(token, { email, expiresAt: Date.now() + tokenTtlMs })
    return { access_token: token }
  })

  servePublic(backend, signInByGoogle, ({ token }) => {
    const chosenAccount = tokens.get(token)
    // Deleted before the checks, so a token works at most once, even if the sign-in then fails.
    tokens.delete(token)
    if (!chosenAccount || chosenAccount.expiresAt < Date.now()) {
      throw new HttpError(400, 'Google couldn’t confirm this account. Please try again.')
    }
    const existingAccount = accounts.byEmail(chosenAccount.email)
    // Only newcomers are checked; existing accounts sign in regardless.
    if (!existingAccount) accounts.assertCanSignUp(chosenAccount.email)
    // New accounts get a random password, so users have to reset it before they can sign in without Google.
    const account =
      existingAccount ?? accounts.create(chosenAccount.email, randomBytes(24).toString('base64url'))
    return createSessionResponse(accounts, account, !existingAccount)
  })
}

function accountChooserPage(): string {
  const buttons = demoAccounts.map(
    ({ email, username }) =>
      `<li><button type="button" data-email="${email}"><i>${username[0]}</i><b>${username}</b><span>${email}</span></button></li>`,
  )
  // Fills the placeholder in the HTML with one button per demo account; the page script reads the
  // address from data-email.
  return readPageFile('chooser.html').replace('<!-- accounts -->', buttons.join('\n        '))
}
