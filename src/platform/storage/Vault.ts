const databaseName = 'zorvi-vault'

/** For the browser to give its key, in milliseconds: at times it never answers. */
const patience = 10_000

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

  async seal(text: string): Promise<string> {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await this.ownKey(), encode(text))
    let binary = ''
    for (const byte of [...iv, ...new Uint8Array(sealed)]) binary += String.fromCharCode(byte)
    return btoa(binary)
  }

  /** Rejects when the text was not sealed by this browser or has been damaged since. */
  async open(sealed: string): Promise<string> {
    const key = await this.ownKey()
    const bytes = Uint8Array.from(atob(sealed), (char) => char.charCodeAt(0))
    const iv = bytes.slice(0, 12)
    const text = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, bytes.slice(12))
    return new TextDecoder().decode(text)
  }

  private ownKey(): Promise<CryptoKey> {
    Vault.key ??= Promise.race([loadKey(), tooLong()]).catch((error) => {
      // The next one who needs it tries again.
      Vault.key = undefined
      throw error
    })
    return Vault.key
  }
}

const tooLong = () =>
  new Promise<never>((_, reject) => {
    setTimeout(reject, patience, new Error('The browser does not open the database of the key'))
  })

const encode = (text: string) => new TextEncoder().encode(text)

async function loadKey(): Promise<CryptoKey> {
  const opening = indexedDB.open(databaseName, 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('keys')
  const database = await settled(opening)
  try {
    const keys = () => database.transaction('keys', 'readwrite').objectStore('keys')
    const present = await settled<CryptoKey | undefined>(keys().get('own'))
    if (present) return present
    const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    // Another tab may have been faster: then its key is the one.
    return await settled<CryptoKey>(keys().add(fresh, 'own')).then(
      () => fresh,
      () => settled<CryptoKey>(keys().get('own')),
    )
  } finally {
    database.close()
  }
}

function settled<T>(request: IDBRequest): Promise<T>
function settled(request: IDBOpenDBRequest): Promise<IDBDatabase>
function settled(request: IDBRequest): Promise<unknown> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = (event) => {
      event.preventDefault()
      reject(request.error)
    }
  })
}
