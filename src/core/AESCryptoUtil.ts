const ivLength = 16

/** Decrypts the outside services' settings, which the back end encrypts with a new random key per app start. */
class AESCrypto {
  private key = ''

  generateRandomKey(): string {
    return btoa(String.fromCharCode(...crypto.getRandomValues(new Uint8Array(32))))
  }

  /** Same key until the app closes. Never persisted. */
  getCachedRandomKey(): string {
    this.key ||= this.generateRandomKey()
    return this.key
  }

  /** @param data Base64 of the initialization vector, followed by the ciphertext */
  async decryptAES256CBCSeparate(data: string): Promise<string> {
    try {
      const bytes = fromBase64(data)
      const key = await crypto.subtle.importKey(
        'raw',
        fromBase64(this.getCachedRandomKey()),
        'AES-CBC',
        false,
        ['decrypt'],
      )
      const iv = bytes.slice(0, ivLength)
      const text = await crypto.subtle.decrypt({ name: 'AES-CBC', iv }, key, bytes.slice(ivLength))
      return new TextDecoder().decode(text)
    } catch (error) {
      throw new Error(`Decryption failed: ${error}`)
    }
  }
}

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (char) => char.charCodeAt(0))

export const AESCryptoUtil = new AESCrypto()
