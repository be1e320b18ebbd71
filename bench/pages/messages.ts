import type { ImMessage } from '../../src/platform/im/ImClient'
import { WebImClient } from '../../src/platform/im/WebImClient'
import { ScriptedService } from './ScriptedService'

/** A device with so many groups, whose service can be told how much has happened. */
class Device {
  private readonly service: ScriptedService
  private client!: WebImClient
  private received = 0
  private onReceived = () => {}

  constructor(
    private readonly name: string,
    private readonly groups: number,
  ) {
    this.service = new ScriptedService(groups)
  }

  async start(): Promise<void> {
    this.client = new WebImClient({
      openSocket: () => this.service.open(),
      // The clients of this page are different phones, or one after a restart.
      openChannel: () => new BroadcastChannel(crypto.randomUUID()),
      locks: undefined,
    })
    this.client.handle('chat', 'bench', {
      messagesReceived: (messages: ImMessage[]) => {
        this.received += messages.length
        this.onReceived()
      },
    })
    this.client.startCallbacks()
    await this.client.login(this.name, 'token')
  }

  /** Keeps the history of all groups, so many messages. */
  async keep(count: number): Promise<void> {
    this.service.revision = this.received = count
    await this.start()
    for (let group = 0; group < this.groups; group++) await this.client.fetchHistory(`group-${group}`)
  }

  /** So many messages were sent while it was away; resolves when the app has been told of the last. */
  async miss(count: number): Promise<void> {
    this.service.revision += count
    const all = this.toldOfAll()
    await this.start()
    await all
  }

  async timeOf(act: 'list' | 'open' | 'arrive'): Promise<number> {
    const start = performance.now()
    if (act === 'list') for await (const _ of this.client.conversationParts());
    else if (act === 'arrive') {
      this.service.tellNext()
      await this.toldOfAll()
    } else await this.client.messages(`group-${Math.floor(Math.random() * this.groups)}`)
    return performance.now() - start
  }

  private toldOfAll(): Promise<void> {
    return new Promise((resolve) => {
      this.onReceived = () => this.received >= this.service.revision && resolve()
    })
  }
}

Object.assign(window, { Device })
