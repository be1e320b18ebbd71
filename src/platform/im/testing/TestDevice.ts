import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { WebSocket as Socket } from 'ws'
import { WebImClient } from '../WebImClient'
import type { TestService } from './TestService'

export interface TestTab {
  client: WebImClient
  isAlive: boolean
  /** It has started its app anew. */
  hasReloaded: boolean
  /** Has it hear this from the service, whatever it is. */
  receive(said: object): void
  /** Ends its connection; it connects again by itself. */
  dropConnection(): void
  /** What it says still arrives, but it hears nothing until `listenAgain`, or until it has another connection. */
  pauseReceiving(): void
  resumeReceiving(): void
  /** The other tabs hear nothing of it any more, as when the phone has put it to sleep. */
  leaveTabChannels(): void
  /** Ends the tab without a word, as the phone does. */
  kill(): void
  goOffline(): void
  goOnline(): void
}

/** A browser with a disk of its own. */
export class TestDevice {
  private readonly disk = { indexedDB: new IDBFactory(), IDBKeyRange }
  private readonly channels = new Set<TestChannel>()
  private readonly tabs = new Set<TestTab>()
  private lockHolder: { lose(): void } | undefined
  private readonly lockQueue: (() => void)[] = []

  /** How long the device takes to say its name, in milliseconds. */
  deviceNameDelay = 0

  constructor(private readonly service: TestService) {}

  openTab(): TestTab {
    const sockets = new Set<Socket>()
    const channels = new Set<TestChannel>()
    let isOnline = true
    let isDeaf = false
    const missed: (() => void)[] = []
    const client = new WebImClient(
      {
        openSocket: () => {
          // Each message in a task of its own, as browsers do.
          const options = { allowSynchronousEvents: false }
          const socket = new Socket(`ws://127.0.0.1:${isOnline ? this.service.port : 1}/im`, options)
          sockets.add(socket)
          const emit = socket.emit.bind(socket)
          socket.emit = (event, ...said) => {
            if (!isDeaf || event !== 'message') return emit(event, ...said)
            return missed.push(() => emit(event, ...said)) > 0
          }
          return socket as unknown as WebSocket
        },
        openChannel: (name) => {
          const channel = new TestChannel(name, this.channels)
          channels.add(channel)
          return channel as unknown as BroadcastChannel
        },
        deviceName: () => this.getDeviceName(),
        locks: { request: this.requestLock } as unknown as LockManager,
        reload: () => {
          tab.hasReloaded = true
        },
      },
      this.disk,
    )
    const tab: TestTab = {
      client,
      isAlive: true,
      hasReloaded: false,
      receive: (said) => {
        for (const socket of sockets) socket.emit('message', Buffer.from(JSON.stringify(said)), false)
      },
      dropConnection: () => {
        isDeaf = false
        missed.length = 0
        for (const socket of sockets) socket.terminate()
        sockets.clear()
      },
      pauseReceiving: () => {
        isDeaf = true
      },
      resumeReceiving: () => {
        isDeaf = false
        for (const hear of missed.splice(0)) hear()
      },
      leaveTabChannels: () => {
        for (const channel of channels) this.channels.delete(channel)
      },
      kill: () => {
        tab.isAlive = false
        this.tabs.delete(tab)
        tab.leaveTabChannels()
        tab.goOffline()
      },
      goOffline: () => {
        isOnline = false
        tab.dropConnection()
      },
      goOnline: () => {
        isOnline = true
      },
    }
    this.tabs.add(tab)
    return tab
  }

  close(): void {
    for (const tab of this.tabs) tab.kill()
  }

  /** What the browser does for a tab that was killed. */
  releaseLock(): void {
    this.lockHolder = undefined
    this.lockQueue.shift()?.()
  }

  private async getDeviceName(): Promise<string> {
    await new Promise((resolve) => setTimeout(resolve, this.deviceNameDelay))
    return 'Test phone'
  }

  /** One holder at a time, as the browser's locks; who steals gets it at once. */
  private readonly requestLock = async (
    _name: string,
    { steal = false }: LockOptions,
    work: () => Promise<void>,
  ): Promise<void> => {
    // A browser takes a moment to answer.
    await new Promise((resolve) => setImmediate(resolve))
    if (this.lockHolder && !steal) await new Promise<void>((resolve) => this.lockQueue.push(resolve))
    this.lockHolder?.lose()
    await new Promise<void>((resolve, reject) => {
      const own = { lose: () => reject(new DOMException('Stolen', 'AbortError')) }
      this.lockHolder = own
      void work().then(() => {
        if (this.lockHolder === own) this.lockHolder = undefined
        this.lockQueue.shift()?.()
        resolve()
      })
    })
  }
}

class TestChannel {
  onmessage: ((event: { data: unknown }) => void) | null = null
  private isClosed = false

  constructor(
    private readonly name: string,
    private readonly all: Set<TestChannel>,
  ) {
    all.add(this)
  }

  postMessage(message: unknown): void {
    if (this.isClosed) throw new DOMException('Channel is closed', 'InvalidStateError')
    if (!this.all.has(this)) return
    const data = structuredClone(message)
    for (const other of this.all) {
      if (other !== this && other.name === this.name) setImmediate(() => other.onmessage?.({ data }))
    }
  }

  close(): void {
    this.isClosed = true
    this.all.delete(this)
  }
}
