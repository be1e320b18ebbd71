import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { ServeOptions } from './demoBackendProcess'

/** A back end of its own with the built app, as a process that can be stopped and started again. */
export class DemoBackend {
  /** Where the app is; always the same. */
  url = ''
  /** All it has printed. */
  log = ''

  private readonly folder = mkdtempSync(join(tmpdir(), 'zorvi-e2e-'))
  private resetCount = 0
  private process: ChildProcess | undefined

  /** Nobody has used it yet, whatever was done with it before: a process takes seconds to start, this doesn't. */
  async startFresh(): Promise<void> {
    this.resetCount++
    if (this.isRunning) await this.serveApp()
    else await this.start()
  }

  /** Nothing happens when it is running. */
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

  /** For whoever holds a connection this is a server that is gone; `start` brings it back with its data. */
  async stop(): Promise<void> {
    if (!this.isRunning) return
    this.process!.kill()
    await once(this.process!, 'exit')
  }

  async dispose(): Promise<void> {
    await this.stop()
    rmSync(this.folder, { recursive: true })
  }

  /** The newest code that was "sent" to the address. */
  async verificationCode(email: string): Promise<string> {
    const reply = await fetch(`${this.url}/dev/verification-code?email=${encodeURIComponent(email)}`)
    return (await reply.json()).code
  }

  private get isRunning(): boolean {
    return this.process?.exitCode === null && this.process.signalCode === null
  }

  private async serveApp(): Promise<void> {
    const folder = join(this.folder, String(this.resetCount))
    mkdirSync(folder, { recursive: true })
    const wanted: ServeOptions = { folder, port: Number(new URL(this.url || 'http://localhost:0').port) }
    this.process!.send(wanted)
    const listening = new AbortController()
    const [answer] = await Promise.race([
      once(this.process!, 'message', listening),
      once(this.process!, 'exit', listening),
    ])
    listening.abort()
    if (typeof answer !== 'string') throw new Error(`The stand-in did not start:\n${this.log}`)
    this.url = answer
  }
}
