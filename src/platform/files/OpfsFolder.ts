import { type WriteJob, writeFileInOldSafari } from './writeFileInOldSafari'

/**
 * A folder in the origin private file system (OPFS). In browsers without OPFS, it is always empty and `write` rejects.
 * File names must not contain slashes.
 */
export class OpfsFolder {
  private handle: Promise<FileSystemDirectoryHandle> | undefined

  constructor(private readonly name: string) {}

  async read(name: string): Promise<File | undefined> {
    try {
      const file = await (await (await this.openFolder()).getFileHandle(name)).getFile()
      // An empty file is left over from an interrupted write.
      return file.size > 0 ? file : undefined
    } catch {
      return undefined
    }
  }

  async fileNames(): Promise<string[]> {
    const names: string[] = []
    try {
      // Skip the temporary files of writes in progress.
      for await (const name of (await this.openFolder()).keys())
        if (!name.endsWith('.crswap')) names.push(name)
    } catch {
      // This browser has no OPFS.
    }
    return names
  }

  /** Atomic: no partly written file is ever visible. Rejects if the disk is full. */
  async write(name: string, content: Blob): Promise<void> {
    const file = await (await this.openFolder()).getFileHandle(name, { create: true })
    try {
      // Safari before 26 has no `createWritable`. There, only workers can write.
      if ('createWritable' in file) await content.stream().pipeTo(await file.createWritable())
      else if ('createSyncAccessHandle' in file) await writeFileInOldSafari(this.name, name, content)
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

  async deleteOlderThan(maxAgeMs: number): Promise<void> {
    for await (const [name, entry] of await this.openFolder()) {
      const { lastModified } = await (entry as FileSystemFileHandle).getFile()
      if (Date.now() - lastModified > maxAgeMs) await this.delete(name)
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
    worker.onerror = () => reject(new Error('The write worker has failed.'))
    worker.postMessage(job)
  }).finally(() => worker.terminate())
}
