import type { ImMessage } from '../../src/platform/im/ImClient'
import { WebImClient } from '../../src/platform/im/WebImClient'
import { FakeImService } from './FakeImService'

/** A device with so many groups, whose service can be told how much has happened. */
class Device {
  private readonly service: FakeImService
  private client!: WebImClient
  private received = 0
  private onReceived = () => {}

  constructor(
    private readonly name: string,
    private readonly groups: number,
  ) {
    this.service = new FakeImService(groups)
  }

  async start(): Promise<void> {
    this.client = new WebImClient({
      openSocket: () => this.service.openSocket(),
      // The clients of this page are different phones, or one after a restart.
      openChannel: () => new BroadcastChannel(crypto.randomUUID()),
      locks: undefined,
    })
    this.client.setHandlers('chat', 'bench', {
      messagesReceived: (messages: ImMessage[]) => {
        this.received += messages.length
        this.onReceived()
      },
    })
    this.client.startCallbacks()
    await this.client.login(this.name, 'token')
  }

  /** Keeps the history of all groups, so many messages. */
  async loadHistory(count: number): Promise<void> {
    this.service.revision = this.received = count
    await this.start()
    for (let group = 0; group < this.groups; group++) await this.client.fetchHistory(`group-${group}`)
  }

  /** So many messages were sent while it was away; resolves when the app has been told of the last. */
  async receiveMissed(count: number): Promise<void> {
    this.service.revision += count
    const all = this.allReceived()
    await this.start()
    await all
  }

  async timeOf(act: 'list' | 'open' | 'arrive'): Promise<number> {
    const start = performance.now()
    if (act === 'list') for await (const _ of this.client.conversationBatches());
    else if (act === 'arrive') {
      this.service.sendNextMessage()
      await this.allReceived()
    } else await this.client.messages(`group-${Math.floor(Math.random() * this.groups)}`)
    return performance.now() - start
  }

  private allReceived(): Promise<void> {
    return new Promise((resolve) => {
      this.onReceived = () => this.received >= this.service.revision && resolve()
    })
  }
}

Object.assign(window, { Device })
