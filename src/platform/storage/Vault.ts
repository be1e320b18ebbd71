const databaseName = 'zorvi-vault'

/** For the browser to give its key, in milliseconds: at times it never answers. */
const keyTimeout = 10_000

/**
 * Encrypts texts with a key that the browser keeps and never shows, not even to this app. That protects what lies
 * on the disk; it can't protect from a script that runs on the app's own origin.
 */
export class Vault {
  /** Reading it takes longer than using it. */
  private static key: Promise<CryptoKey> | undefined

  /** False when the browser failed to give its key; it may at the next try. */
  get hasKey(): boolean {
    return Vault.key !== undefined
  }

  async encrypt(text: string): Promise<string> {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await this.getKey(), encode(text))
    let binary = ''
    for (const byte of [...iv, ...new Uint8Array(sealed)]) binary += String.fromCharCode(byte)
    return btoa(binary)
  }

  /** Rejects when the text was not sealed by this browser or has been damaged since. */
  async decrypt(sealed: string): Promise<string> {
    const key = await this.getKey()
    const bytes = Uint8Array.from(atob(sealed), (char) => char.charCodeAt(0))
    const iv = bytes.slice(0, 12)
    const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.slice(12))
    return new TextDecoder().decode(text)
  }

  private getKey(): Promise<CryptoKey> {
    Vault.key ??= Promise.race([loadKey(), rejectAfterTimeout()]).catch((error) => {
      // The next one who needs it tries again.
      Vault.key = undefined
      throw error
    })
    return Vault.key
  }
}

const rejectAfterTimeout = () =>
  new Promise<never>((_, reject) => {
    setTimeout(reject, keyTimeout, new Error('The browser does not open the database of the key'))
  })

const encode = (text: string) => new TextEncoder().encode(text)

async function loadKey(): Promise<CryptoKey> {
  const opening = indexedDB.open(databaseName, 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const database = await requestResult(opening)
  try {
    const keys = () => database.transaction('keys', 'readwrite').objectStore('keys')
    const present = await requestResult<CryptoKey | undefined>(keys().get('own'))
    if (present) return present
    const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    // Another tab may have been faster: then its key is the one.
    return await requestResult<CryptoKey>(keys().add(fresh, 'own')).then(
      () => fresh,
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
