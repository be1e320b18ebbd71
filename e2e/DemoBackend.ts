import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ServeOptions } from './demoBackendProcess'

/** A separate demo back end that serves the built app, in a process that can be stopped and restarted. */
export class DemoBackend {
  /** URL of the app. Stays the same after a restart. */
  url = ''
  /** Output of the process. */
  log = ''

  private readonly folder = mkdtempSync(join(tmpdir(), 'zorvi-e2e-'))
  private resetCount = 0
  private process: ChildProcess | undefined

  /** Starts with fresh data. Reuses a running process, because starting one takes seconds. */
  async startFresh(): Promise<void> {
    this.resetCount++
    if (this.isRunning) await this.serveApp()
    else await this.start()
  }

  /** Does nothing if the back end is already running. */
  async start(): Promise<void> {
    if (this.isRunning) return
    const options = ['--import', 'tsx', join(import.meta.dirname, 'demoBackendProcess.ts')]
    const env = { ...process.env, HURRY: '1' }
    this.process = spawn(process.execPath, options, { env, stdio: ['ignore', 'pipe', 'pipe', 'ipc'] })
    for (const output of [this.process.stdout!, this.process.stderr!]) {
      output.on('data', (text) => {
        this.log += text
      })
    }
    await this.serveApp()
  }

  /** Kills the process, so that clients lose their connections. `start` restarts it with the same data. */
  async stop(): Promise<void> {
    if (!this.isRunning) return
    this.process!.kill()
    await once(this.process!, 'exit')
  }

  async dispose(): Promise<void> {
    await this.stop()
    rmSync(this.folder, { recursive: true })
  }

  /** The latest verification code "sent" to this email address. */
  async verificationCode(email: string): Promise<string> {
    const response = await fetch(`${this.url}/dev/verification-code?email=${encodeURIComponent(email)}`)
    return (await response.json()).code
  }

  private get isRunning(): boolean {
    return this.process?.exitCode === null && this.process.signalCode === null
  }

  private async serveApp(): Promise<void> {
    const folder = join(this.folder, String(this.resetCount))
    mkdirSync(folder, { recursive: true })
    const options: ServeOptions = { folder, port: Number(new URL(this.url || 'http://localhost:0').port) }
    this.process!.send(options)
    const listeners = new AbortController()
    const { signal } = listeners
    const [url] = await Promise.race([
      once(this.process!, 'message', { signal }),
      once(this.process!, 'exit', { signal }),
    ])
    listeners.abort()
    if (typeof url !== 'string') throw new Error(`The demo back end did not start:\n${this.log}`)
    this.url = url
  }
}
