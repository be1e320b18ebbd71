import type { ImMessage } from '../../src/platform/im/ImClient'
import { WebImClient } from '../../src/platform/im/WebImClient'
import { FakeImService } from './FakeImService'

/** A messaging client with a fake service, which can generate any number of messages. */
class Device {
  private readonly service: FakeImService
  private client!: WebImClient
  private receivedCount = 0
  private onReceived = () => {}

  constructor(
    private readonly name: string,
    private readonly groupCount: number,
  ) {
    this.service = new FakeImService(groupCount)
  }

  async start(): Promise<void> {
    this.client = new WebImClient({
      openSocket: () => this.service.openSocket(),
      // A new channel for each client, because otherwise they would act like tabs of one browser and share a session.
      openChannel: () => new BroadcastChannel(crypto.randomUUID()),
      locks: undefined,
    })
    this.client.setHandlers('chat', 'bench', {
      messagesReceived: (messages: ImMessage[]) => {
        this.receivedCount += messages.length
        this.onReceived()
      },
    })
    this.client.startCallbacks()
    await this.client.login(this.name, 'token')
  }

  /** Downloads and stores `count` messages, spread over all groups. */
  async loadHistory(count: number): Promise<void> {
    this.service.revision = this.receivedCount = count
    await this.start()
    for (let group = 0; group < this.groupCount; group++) await this.client.fetchHistory(`group-${group}`)
  }

  /** Starts again after `count` messages were sent, and resolves once all of them have been received. */
  async receiveMissed(count: number): Promise<void> {
    this.service.revision += count
    const allReceived = this.waitForAllMessages()
    await this.start()
    await allReceived
  }

  async timeOf(action: 'list' | 'open' | 'arrive'): Promise<number> {
    const start = performance.now()
    if (action === 'list') for await (const _ of this.client.conversationBatches());
    else if (action === 'arrive') {
      this.service.sendNextMessage()
      await this.waitForAllMessages()
    } else await this.client.messages(`group-${Math.floor(Math.random() * this.groupCount)}`)
    return performance.now() - start
  }

  private waitForAllMessages(): Promise<void> {
    return new Promise((resolve) => {
      this.onReceived = () => this.receivedCount >= this.service.revision && resolve()
    })
  }
}

Object.assign(window, { Device })
