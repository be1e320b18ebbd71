/*
 * Plays the part of Google on the server: it serves an account page, hands out tokens and accepts
 * them for signing in. A token stands for an email address and passes through the shared map once,
 * from the page's request to the app's sign-in call. The reply is the same kind of session whether
 * the account existed or has just been created.
 */
import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { isValidEmail } from '../../src/account/credentials/isValidEmail'
import { call } from '../../src/core/api/call'
import { text } from '../../src/core/json/Codec'
import { signInByGoogle } from '../../src/model/person/signInCalls'
import type { Backend } from '../Backend'
import { languageOf, pageIn } from '../inLanguage'
import { onlyHere } from '../onlyHere'
import { Refusal } from '../Refusal'
import { serveAnybody } from '../serve'
import { loginReply } from './loginReply'
import { readyAccounts } from './readyAccounts'

const chooseAccount = call('POST', '/dev/google/token', { email: text })
/**
 * In milliseconds: 5 × 60,000 = 300,000.
 */
const lifetime = 5 * 60_000

const page = (name: string) => readFileSync(new URL(`./google/${name}`, import.meta.url), 'utf8')

/** Stands in for Google: a page to choose an account on, whose token the sign-in then accepts. */
export function googleSignInRoutes(backend: Backend): void {
  const { app, accounts } = backend
  // Lives in memory, so a restart invalidates all tokens. Entries leave the map only when someone
  // tries to redeem them.
  const tokens = new Map<string, { email: string; expiresAt: number }>()

  // The language in the hl parameter wins over the header of the same purpose, because it's spread
  // later.
  app.get<{ Querystring: { hl?: string } }>('/dev/google', async ({ query, headers }, reply) =>
    reply.type('text/html').send(pageIn(languageOf({ ...headers, 'x-user-language': query.hl }), chooser())),
  )
  app.get('/dev/google/chooser.css', async (_request, reply) =>
    reply.type('text/css').send(page('chooser.css')),
  )
  app.get('/dev/google/chooser.js', async (_request, reply) =>
    reply.type('text/javascript').send(page('chooser.js')),
  )

  serveAnybody(backend, chooseAccount, ({ email }, { request }) => {
    // Stays ahead of everything else, since no password is asked for before a token is issued.
    onlyHere(request)
    if (!isValidEmail(email))
      throw new Refusal(400, 'That doesn’t look like an email address. Please check it.')
    // 24 random bytes give 32 base64url characters, which need no escaping in a URL.
    const token = randomBytes(24).toString('base64url')
    tokens.set(token, { email, expiresAt: Date.now() + lifetime })
    return { access_token: token }
  })

  serveAnybody(backend, signInByGoogle, ({ token }) => {
    const chosen = tokens.get(token)
    // Removing the token before judging it makes it single-use, whatever the outcome.
    tokens.delete(token)
    // Unknown, used and expired tokens all get the same answer.
    if (!chosen || chosen.expiresAt < Date.now()) {
      throw new Refusal(400, 'Google couldn’t confirm this account. Please try again.')
    }
    const known = accounts.byEmail(chosen.email)
    // Runs before the account is created, so a refusal leaves nothing behind.
    if (!known) accounts.checkMayJoin(chosen.email)
    // Nobody knows this password: it takes a reset to sign in without Google.
    const account = known ?? accounts.create(chosen.email, randomBytes(24).toString('base64url'))
    return loginReply(accounts, account, !known)
  })
}

function chooser(): string {
  const buttons = readyAccounts.map(
    ({ email, username }) =>
      `<li><button type="button" data-email="${email}"><i>${username[0]}</i><b>${username}</b><span>${email}</span></button></li>`,
  )
  // The comment in the HTML file marks where the buttons go and must stay exactly as written here.
  return page('chooser.html').replace('<!-- accounts -->', buttons.join('\n        '))
}
