/** The pictures and files of the network that this phone has already fetched; shared by the whole app. */
class FileCache {
  private readonly urls = new Map<string, Promise<string>>()

  /** An object URL that shows the file, from the cache or from the network; rejects when neither has it. */
  url(address: string): Promise<string> {
    let url = this.urls.get(address)
    if (!url) {
      url = this.file(address).then((file) => URL.createObjectURL(file))
      url.catch(() => this.urls.delete(address))
      this.urls.set(address, url)
    }
    return url
  }

  /** False when it can't be had now. */
  preload(address: string): Promise<boolean> {
    return this.url(address).then(
      () => true,
      () => false,
    )
  }

  /** True when it is here without the network. */
  async holds(address: string): Promise<boolean> {
    return this.urls.has(address)
  }

  async file(address: string): Promise<Blob> {
    const reply = await fetch(address)
    if (!reply.ok) throw new Error(`${address} answered ${reply.status}`)
    return reply.blob()
  }

  async clear(): Promise<void> {
    for (const url of this.urls.values()) url.then(URL.revokeObjectURL, () => {})
    this.urls.clear()
  }
}

export const fileCache = new FileCache()
