import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { Backend } from '../Backend'
import { onlyHere } from '../onlyHere'
import { Refusal } from '../Refusal'
import { email, objectOf, text } from '../schemas'
import { loginReply } from './loginReply'
import { readyAccounts } from './readyAccounts'

const lifetime = 5 * 60_000

const page = (name: string) => readFileSync(new URL(`./google/${name}`, import.meta.url), 'utf8')

/** Stands in for Google: a page to choose an account on, whose token the sign-in then accepts. */
export function googleSignInRoutes({ app, accounts }: Backend): void {
  const tokens = new Map<string, { email: string; expiresAt: number }>()

  app.get('/dev/google', async (_request, reply) => reply.type('text/html').send(chooser()))
  app.get('/dev/google/chooser.css', async (_request, reply) =>
    reply.type('text/css').send(page('chooser.css')),
  )
  app.get('/dev/google/chooser.js', async (_request, reply) =>
    reply.type('text/javascript').send(page('chooser.js')),
  )

  app.post<{ Body: { email: string } }>(
    '/dev/google/token',
    { schema: { body: objectOf({ email: { ...email, pattern: '^[^@\\s]+@[^@\\s]+$' } }) } },
    async ({ body, ip }) => {
      onlyHere(ip)
      const token = randomBytes(24).toString('base64url')
      tokens.set(token, { email: body.email, expiresAt: Date.now() + lifetime })
      return { access_token: token }
    },
  )

  app.post<{ Body: { token: string } }>(
    '/api/auth/google/login',
    { schema: { body: objectOf({ token: text }) } },
    async ({ body }) => {
      const chosen = tokens.get(body.token)
      tokens.delete(body.token)
      if (!chosen || chosen.expiresAt < Date.now()) {
        throw new Refusal(400, 'Google did not confirm this account. Please try again.')
      }
      const known = accounts.byEmail(chosen.email)
      // Nobody knows this password: it takes a reset to sign in without Google.
      const account = known ?? accounts.create(chosen.email, randomBytes(24).toString('base64url'))
      return loginReply(accounts, account, !known)
    },
  )
}

function chooser(): string {
  const buttons = readyAccounts.map(
    ({ email, username }) =>
      `<li><button type="button" data-email="${email}"><i>${username[0]}</i><b>${username}</b><span>${email}</span></button></li>`,
  )
  return page('chooser.html').replace('<!-- accounts -->', buttons.join('\n        '))
}
