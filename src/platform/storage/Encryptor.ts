const databaseName = 'zorvi-vault'

/** Timeout for loading the key, in ms. Browsers sometimes never respond. */
const keyTimeout = 10_000

/**
 * Encrypts texts with a non-extractable key that the browser stores. Protects data on disk, but not from scripts on the
 * app's own origin.
 */
export class Encryptor {
  /** Cached, because loading the key takes longer than using it. */
  private static key: Promise<CryptoKey> | undefined

  /** False if the browser failed to provide the key. The next attempt may succeed. */
  get hasKey(): boolean {
    return Encryptor.key !== undefined
  }

  async encrypt(text: string): Promise<string> {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const encrypted = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await this.getKey(), encode(text))
    let binary = ''
    for (const byte of [...iv, ...new Uint8Array(encrypted)]) binary += String.fromCharCode(byte)
    return btoa(binary)
  }

  /** Rejects if the text is damaged or was encrypted by another browser. */
  async decrypt(encrypted: string): Promise<string> {
    const key = await this.getKey()
    const bytes = Uint8Array.from(atob(encrypted), (char) => char.charCodeAt(0))
    const iv = bytes.slice(0, 12)
    const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.slice(12))
    return new TextDecoder().decode(text)
  }

  private getKey(): Promise<CryptoKey> {
    Encryptor.key ??= Promise.race([loadKey(), rejectAfterTimeout()]).catch((error) => {
      // Let the next call try again.
      Encryptor.key = undefined
      throw error
    })
    return Encryptor.key
  }
}

const rejectAfterTimeout = () =>
  new Promise<never>((_, reject) => {
    setTimeout(reject, keyTimeout, new Error('Loading the encryption key timed out'))
  })

const encode = (text: string) => new TextEncoder().encode(text)

async function loadKey(): Promise<CryptoKey> {
  const openRequest = indexedDB.open(databaseName, 1)
  openRequest.onupgradeneeded = () => openRequest.result.createObjectStore('keys')
  const database = await requestResult(openRequest)
  try {
    const keys = () => database.transaction('keys', 'readwrite').objectStore('keys')
    const storedKey = await requestResult<CryptoKey | undefined>(keys().get('own'))
    if (storedKey) return storedKey
    const newKey = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    // If another tab was faster, use its key.
    return await requestResult<CryptoKey>(keys().add(newKey, 'own')).then(
      () => newKey,
      () => requestResult<CryptoKey>(keys().get('own')),
    )
  } finally {
    database.close()
  }
}

function requestResult<T>(request: IDBRequest): Promise<T>
function requestResult(request: IDBOpenDBRequest): Promise<IDBDatabase>
function requestResult(request: IDBRequest): Promise<unknown> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = (event) => {
      event.preventDefault()
      reject(request.error)
    }
  })
}
