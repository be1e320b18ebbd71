import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** A back end of its own, with fresh data and the built app, as a process that can be stopped and started again. */
export class StandIn {
  /** Where the app is; the same after another start. */
  address = ''
  /** All it has printed. */
  log = ''

  private readonly folder = mkdtempSync(join(tmpdir(), 'zorvi-e2e-'))
  private process: ChildProcess | undefined

  /** Nothing happens when it is running. */
  async start(): Promise<void> {
    if (this.process?.exitCode === null) return
    const port = new URL(this.address || 'http://localhost:0').port || '0'
    const env = { ...process.env, PORT: port, DATA: this.folder, HURRY: '1' }
    this.process = spawn(process.execPath, ['--import', 'tsx', 'backend/main.ts'], { env })
    const before = this.log.length
    for (const output of [this.process.stdout!, this.process.stderr!]) {
      output.on('data', (text) => {
        this.log += text
      })
    }
    this.address = await this.readAddress(before)
  }

  /** For whoever holds a connection this is a server that is gone; `start` brings it back with its data. */
  async stop(): Promise<void> {
    if (this.process?.exitCode !== null) return
    this.process.kill()
    await once(this.process, 'exit')
  }

  async end(): Promise<void> {
    await this.stop()
    rmSync(this.folder, { recursive: true })
  }

  /** The newest code that was "sent" to the address. */
  async verificationCode(email: string): Promise<string> {
    const reply = await fetch(`${this.address}/dev/verification-code?email=${encodeURIComponent(email)}`)
    return (await reply.json()).code
  }

  private async readAddress(from: number): Promise<string> {
    for (const end = Date.now() + 60_000; Date.now() < end; await new Promise((go) => setTimeout(go, 20))) {
      const found = /Zorvi is at (\S+)/.exec(this.log.slice(from))
      if (found) return found[1]!
    }
    throw new Error(`The stand-in did not start:\n${this.log}`)
  }
}
