import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { expect, prepareAppForTests } from './test'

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
      await retry(() => fetch(`${page.url}status`))
      const { sessionId } = await page.sendCommand('session', { capabilities: {} })
      page.url += `session/${sessionId}/`
      await page.sendCommand('window/rect', { width: 412, height: 915 })
      await use(page)
    } finally {
      end()
    }
  }

  private constructor(private url: string) {}

  async goto(url: string): Promise<void> {
    await this.sendCommand('url', { url })
    await this.runScript(prepareAppForTests)
  }

  async reload(): Promise<void> {
    await this.sendCommand('refresh', {})
    await this.runScript(prepareAppForTests)
  }

  /** Waits for this text, label or hint. */
  waitForText = (words: string) => retry(() => this.find(xpathFor(words)))

  tap = (words: string) =>
    retry(async () => {
      const element = await this.find(xpathFor(words))
      await this.runScript(throwIfAnimating)
      await this.sendCommand(`element/${Object.values(element)[0]}/click`, {})
    })

  /** Into whatever has the focus. */
  async type(text: string): Promise<void> {
    const actions = [...text].flatMap((value) => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ])
    await this.sendCommand('actions', { actions: [{ type: 'key', id: 'keys', actions }] })
  }

  /** In the page that is shown within this one. */
  async inFrame(act: () => Promise<void>): Promise<void> {
    await retry(async () => this.sendCommand('frame', { id: await this.find('iframe') }))
    await act()
    await this.sendCommand('frame', { id: null })
  }

  async screenshot(): Promise<Buffer> {
    const reply = await fetch(`${this.url}screenshot`)
    return Buffer.from((await reply.json()).value, 'base64')
  }

  /** The last one, which lies on top. */
  private find = (what: string) =>
    this.sendCommand('element', { using: 'xpath', value: `(//${what})[last()]` })

  private runScript = (act: () => void) =>
    this.sendCommand('execute/sync', { script: `(${act})()`, args: [] })

  private async sendCommand(command: string, question: object): Promise<Record<string, string>> {
    const reply = await fetch(this.url + command, { method: 'POST', body: JSON.stringify(question) })
    const { value } = await reply.json()
    if (!reply.ok) throw new Error(`${value.error}: ${command} ${JSON.stringify(question)}`)
    return value
  }
}

const retry = (act: () => Promise<unknown>) => expect(act).toPass()

const xpathFor = (words: string) =>
  `*[text()="${words}" or @aria-label="${words}" or @placeholder="${words}"]`

/** Throws while a page comes or goes: a tap would miss what is on its way. */
function throwIfAnimating(): void {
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
