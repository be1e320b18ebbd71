import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { expect, forTests } from './test'

/**
 * A page in Safari's engine, as Debian builds it, on a screen that nobody sees. It speaks WebDriver, for Playwright drives
 * only a build of its own.
 */
export class Safari {
  /** All of it ends with `use`. */
  static async open(use: (page: Safari) => Promise<void>): Promise<void> {
    const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1024x1200x24'], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    })
    let driver: ChildProcess | undefined
    const end = () => {
      driver?.kill()
      // The browser goes with its screen.
      screen.kill()
    }
    // When the terminal is closed, the test ends without a word.
    process.once('exit', end)
    try {
      const [display] = await once(screen.stdio[3]!, 'data')
      const port = await freePort()
      driver = spawn('WebKitWebDriver', [`--port=${port}`], {
        stdio: 'ignore',
        env: { ...process.env, DISPLAY: `:${display}`.trim() },
      })
      const page = new Safari(`http://127.0.0.1:${port}/`)
      await soon(() => fetch(`${page.address}status`))
      const { sessionId } = await page.ask('session', { capabilities: {} })
      page.address += `session/${sessionId}/`
      await page.ask('window/rect', { width: 412, height: 915 })
      await use(page)
    } finally {
      end()
    }
  }

  private constructor(private address: string) {}

  async goto(url: string): Promise<void> {
    await this.ask('url', { url })
    await this.run(forTests)
  }

  async reload(): Promise<void> {
    await this.ask('refresh', {})
    await this.run(forTests)
  }

  /** Waits for this text, label or hint. */
  see = (words: string) => soon(() => this.find(named(words)))

  tap = (words: string) =>
    soon(async () => {
      const element = await this.find(named(words))
      await this.run(standStill)
      await this.ask(`element/${Object.values(element)[0]}/click`, {})
    })

  /** Into whatever has the focus. */
  async type(text: string): Promise<void> {
    const actions = [...text].flatMap((value) => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ])
    await this.ask('actions', { actions: [{ type: 'key', id: 'keys', actions }] })
  }

  /** In the page that is shown within this one. */
  async within(act: () => Promise<void>): Promise<void> {
    await soon(async () => this.ask('frame', { id: await this.find('iframe') }))
    await act()
    await this.ask('frame', { id: null })
  }

  async screenshot(): Promise<Buffer> {
    const reply = await fetch(`${this.address}screenshot`)
    return Buffer.from((await reply.json()).value, 'base64')
  }

  /** The last one, which lies on top. */
  private find = (what: string) => this.ask('element', { using: 'xpath', value: `(//${what})[last()]` })

  private run = (act: () => void) => this.ask('execute/sync', { script: `(${act})()`, args: [] })

  private async ask(command: string, question: object): Promise<Record<string, string>> {
    const reply = await fetch(this.address + command, { method: 'POST', body: JSON.stringify(question) })
    const { value } = await reply.json()
    if (!reply.ok) throw new Error(`${value.error}: ${command} ${JSON.stringify(question)}`)
    return value
  }
}

const soon = (act: () => Promise<unknown>) => expect(act).toPass()

const named = (words: string) => `*[text()="${words}" or @aria-label="${words}" or @placeholder="${words}"]`

/** Throws while a page comes or goes: a tap would miss what is on its way. */
function standStill(): void {
  const isMoving = ({ playState, effect }: Animation) =>
    playState === 'running' && effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY
  if (top!.document.getAnimations().some(isMoving)) throw new Error('Something moves.')
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  await new Promise((closed) => server.close(closed))
  return port
}
