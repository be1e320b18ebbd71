import { type WriteJob, writeAtomically } from './writeAtomically'

/**
 * A folder of files that only this app sees, on the phone's disk. Where the browser has none, it is always empty and
 * `write` fails. Names are made by the app and hold no slash.
 */
export class OpfsFolder {
  private handle: Promise<FileSystemDirectoryHandle> | undefined

  constructor(private readonly name: string) {}

  async read(name: string): Promise<File | undefined> {
    try {
      const file = await (await (await this.openFolder()).getFileHandle(name)).getFile()
      // Whoever wrote an empty one was stopped before its content was through.
      return file.size > 0 ? file : undefined
    } catch {
      return undefined
    }
  }

  async fileNames(): Promise<string[]> {
    const names: string[] = []
    try {
      // The browser shows what is being written, too, under a name of its own.
      for await (const name of (await this.openFolder()).keys())
        if (!name.endsWith('.crswap')) names.push(name)
    } catch {
      // There is no folder.
    }
    return names
  }

  /** The file appears whole or not at all; fails when the phone has no room. */
  async write(name: string, content: Blob): Promise<void> {
    const file = await (await this.openFolder()).getFileHandle(name, { create: true })
    try {
      if ('createWritable' in file) await content.stream().pipeTo(await file.createWritable())
      else if ('createSyncAccessHandle' in file) await writeAtomically(this.name, name, content)
      else await writeInWorker(this.name, name, content)
    } catch (error) {
      await this.delete(name)
      throw error
    }
  }

  async delete(name: string): Promise<void> {
    await this.openFolder()
      .then((folder) => folder.removeEntry(name))
      .catch(() => {})
  }

  async deleteOlderThan(age: number): Promise<void> {
    for await (const [name, entry] of await this.openFolder()) {
      const { lastModified } = await (entry as FileSystemFileHandle).getFile()
      if (Date.now() - lastModified > age) await this.delete(name)
    }
  }

  async clear(): Promise<void> {
    this.handle = undefined
    await navigator.storage
      .getDirectory()
      .then((root) => root.removeEntry(this.name, { recursive: true }))
      .catch(() => {})
  }

  private openFolder(): Promise<FileSystemDirectoryHandle> {
    this.handle ??= (async () => {
      const root = await navigator.storage.getDirectory()
      return root.getDirectoryHandle(this.name, { create: true })
    })()
    this.handle.catch(() => {
      this.handle = undefined
    })
    return this.handle
  }
}

function writeInWorker(...job: WriteJob): Promise<void> {
  const worker = new Worker(new URL('./writeWorker.ts', import.meta.url), { type: 'module' })
  return new Promise<void>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<string | undefined>) =>
      data ? reject(new Error(data)) : resolve()
    worker.onerror = () => reject(new Error('The worker that writes has failed.'))
    worker.postMessage(job)
  }).finally(() => worker.terminate())
}
