/*
 * Lets a developer sign in as if through Google, without contacting Google. The chooser page and
 * its assets are read from the google folder, the token endpoint remembers which address was
 * picked, and the sign-in endpoint turns that token into a session. The map inside
 * googleSignInRoutes links the last two, so they must be registered together.
 */
import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { endpoint } from '../../src/core/api/endpoint'
import { text } from '../../src/core/json/Codec'
import { signInByGoogle } from '../../src/model/person/signInCalls'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { requireLocalRequest } from '../requireLocalRequest'
import { servePublic } from '../serve'
import { requestLanguage, translatePage } from '../translate'
import { demoAccounts } from './demoAccounts'
import { loginReply } from './loginReply'

const createGoogleToken = endpoint('POST', '/dev/google/token', { email: text })
/**
 * 300,000 ms, counted from the moment the token is issued.
 */
const tokenTtlMs = 5 * 60_000

/**
 * Reading on every request means that a changed page shows without a restart.
 */
const readPageFile = (name: string) => readFileSync(new URL(`./google/${name}`, import.meta.url), 'utf8')

/** Stands in for Google: a page to choose an account on, whose token the sign-in then accepts. */
export function googleSignInRoutes(backend: Backend): void {
  const { app, accounts } = backend
  const tokens = new Map<string, { email: string; expiresAt: number }>()

  // An hl in the address decides the page's language, ahead of the request's own x-user-language
  // header.
  app.get<{ Querystring: { hl?: string } }>('/dev/google', async ({ query, headers }, reply) =>
    reply
      .type('text/html')
      .send(
        translatePage(requestLanguage({ ...headers, 'x-user-language': query.hl }), accountChooserPage()),
      ),
  )
  app.get('/dev/google/chooser.css', async (_request, reply) =>
    reply.type('text/css').send(readPageFile('chooser.css')),
  )
  app.get('/dev/google/chooser.js', async (_request, reply) =>
    reply.type('text/javascript').send(readPageFile('chooser.js')),
  )

  servePublic(backend, createGoogleToken, ({ email }, { request }) => {
    // Guards the issuing of tokens, which asks for nothing but an email address.
    requireLocalRequest(request)
    if (!isValidEmail(email))
      throw new Refusal(400, 'That doesn’t look like an email address. Please check it.')
    const token = randomBytes(24).toString('base64url')
    // Each choice adds its own entry, so choosing the same address twice gives two independent
    // tokens.
    tokens.set(token, { email, expiresAt: Date.now() + tokenTtlMs })
    return { access_token: token }
  })

  servePublic(backend, signInByGoogle, ({ token }) => {
    const chosen = tokens.get(token)
    // Taken out at once, so that a second request with the same token finds nothing.
    tokens.delete(token)
    // At exactly expiresAt the token still counts; one millisecond later it doesn't.
    if (!chosen || chosen.expiresAt < Date.now()) {
      throw new Refusal(400, 'Google couldn’t confirm this account. Please try again.')
    }
    const known = accounts.byEmail(chosen.email)
    // The sign-up check concerns new addresses only and has to pass before create is called.
    if (!known) accounts.checkCanSignUp(chosen.email)
    // Nobody knows this password: it takes a reset to sign in without Google.
    const account = known ?? accounts.create(chosen.email, randomBytes(24).toString('base64url'))
    // An unknown address means the account was created just now, which the reply reports as a
    // sign-up.
    return loginReply(accounts, account, !known)
  })
}

/**
 * Builds the list from the demo accounts, so a new one appears on the page without editing the
 * HTML. Values go into the markup unescaped, which suits only fixed data like this.
 */
function accountChooserPage(): string {
  const buttons = demoAccounts.map(
    ({ email, username }) =>
      `<li><button type="button" data-email="${email}"><i>${username[0]}</i><b>${username}</b><span>${email}</span></button></li>`,
  )
  return readPageFile('chooser.html').replace('<!-- accounts -->', buttons.join('\n        '))
}
