import type { AddressInfo } from 'node:net'
import type { FastifyInstance } from 'fastify'
import { demoPassword } from '../../../../backend/accounts/demoAccounts'
import { createApp } from '../../../../backend/createApp'
import { Store } from '../../../../backend/Store'

/** The stand-in back end on a port of its own; it can be restarted and keeps what it knew. */
export class TestService {
  port = 0
  private app!: FastifyInstance

  constructor(private readonly file?: string) {}

  async start(): Promise<void> {
    this.app = createApp(new Store(this.file), { skipsDelays: true })
    await this.app.listen({ port: this.port, host: '127.0.0.1' })
    this.port = (this.app.server.address() as AddressInfo).port
  }

  async stop(): Promise<void> {
    await this.app.close()
  }

  /** What the app would fetch after a sign-in: its bearer token. */
  async signIn(email: string): Promise<string> {
    const reply = await this.post('/api/auth/token_by_email', { email, password: demoPassword })
    return String(reply.access_token)
  }

  async post(path: string, body: object, bearer = ''): Promise<Record<string, unknown>> {
    const reply = await fetch(`http://127.0.0.1:${this.port}${path}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${bearer}` },
      body: JSON.stringify(body),
    })
    return (await reply.json()) as Record<string, unknown>
  }
}
