import type { AddressInfo } from 'node:net'
import type { FastifyInstance } from 'fastify'
import { demoPassword } from '../../../../backend/accounts/demoAccounts'
import { createApp } from '../../../../backend/createApp'
import { Store } from '../../../../backend/Store'

/** The demo back end on its own port. Can be restarted, and keeps its data if there is a `file`. */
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

  /** Resolves to the access token that the app would get. */
  async signIn(email: string): Promise<string> {
    const response = await this.post('/api/auth/token_by_email', { email, password: demoPassword })
    return String(response.access_token)
  }

  post = (path: string, body: object, bearer = '') => this.send('POST', path, body, bearer)
  put = (path: string, body: object, bearer = '') => this.send('PUT', path, body, bearer)

  private async send(
    method: string,
    path: string,
    body: object,
    bearer: string,
  ): Promise<Record<string, unknown>> {
    const response = await fetch(`http://127.0.0.1:${this.port}${path}`, {
      method,
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${bearer}` },
      body: JSON.stringify(body),
    })
    return (await response.json()) as Record<string, unknown>
  }
}
