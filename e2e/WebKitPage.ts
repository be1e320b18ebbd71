import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { expect, prepareAppForTests } from './test'

/**
 * A page in Safari's engine, as packaged by Debian, on a virtual display. Controlled over WebDriver, because Playwright
 * only supports its own build of the engine.
 */
export class WebKitPage {
  /** Opens a page for `use`, and closes the browser afterwards. */
  static async open(use: (page: WebKitPage) => Promise<void>): Promise<void> {
    const display = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1024x1200x24'], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
    })
    let driver: ChildProcess | undefined
    const close = () => {
      driver?.kill()
      // Also closes the browser.
      display.kill()
    }
    // Also close the browser when the terminal is closed. The `finally` block doesn't run then.
    process.once('exit', close)
    try {
      const [displayNumber] = await once(display.stdio[3]!, 'data')
      const port = await freePort()
      driver = spawn('WebKitWebDriver', [`--port=${port}`], {
        stdio: 'ignore',
        env: { ...process.env, DISPLAY: `:${displayNumber}`.trim() },
      })
      const page = new WebKitPage(`http://127.0.0.1:${port}/`)
      await retry(() => fetch(`${page.url}status`))
      const { sessionId } = await page.sendCommand('session', { capabilities: {} })
      page.url += `session/${sessionId}/`
      await page.sendCommand('window/rect', { width: 412, height: 915 })
      await use(page)
    } finally {
      close()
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

  /** Waits for an element with this text, label or placeholder. */
  waitForText = (text: string) => retry(() => this.find(xpathFor(text)))

  tap = (text: string) =>
    retry(async () => {
      const element = await this.find(xpathFor(text))
      await this.runScript(throwIfAnimating)
      await this.sendCommand(`element/${Object.values(element)[0]}/click`, {})
    })

  /** Types into the focused element. */
  async type(text: string): Promise<void> {
    const actions = [...text].flatMap((value) => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ])
    await this.sendCommand('actions', { actions: [{ type: 'key', id: 'keys', actions }] })
  }

  /** Runs `act` inside the page's iframe. */
  async inFrame(act: () => Promise<void>): Promise<void> {
    await retry(async () => this.sendCommand('frame', { id: await this.find('iframe') }))
    await act()
    await this.sendCommand('frame', { id: null })
  }

  async screenshot(): Promise<Buffer> {
    const response = await fetch(`${this.url}screenshot`)
    return Buffer.from((await response.json()).value, 'base64')
  }

  /** Finds the last match, because that is on top. */
  private find = (xpath: string) =>
    this.sendCommand('element', { using: 'xpath', value: `(//${xpath})[last()]` })

  private runScript = (script: () => void) =>
    this.sendCommand('execute/sync', { script: `(${script})()`, args: [] })

  private async sendCommand(command: string, parameters: object): Promise<Record<string, string>> {
    const response = await fetch(this.url + command, { method: 'POST', body: JSON.stringify(parameters) })
    const { value } = await response.json()
    if (!response.ok) throw new Error(`${value.error}: ${command} ${JSON.stringify(parameters)}`)
    return value
  }
}

const retry = (act: () => Promise<unknown>) => expect(act).toPass()

const xpathFor = (text: string) => `*[text()="${text}" or @aria-label="${text}" or @placeholder="${text}"]`

/** Throws during page transitions, because a tap would miss moving elements. */
function throwIfAnimating(): void {
  const isTransition = ({ playState, effect }: Animation) =>
    playState === 'running' && effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY
  if (top!.document.getAnimations().some(isTransition)) throw new Error('An animation is running.')
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  await new Promise((resolve) => server.close(resolve))
  return port
}
