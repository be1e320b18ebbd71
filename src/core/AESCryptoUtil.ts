const ivLength = 16

/** The key with which the back end enciphers the outside services' settings for this run of the app. */
class AESCrypto {
  private key = ''

  generateRandomKey(): string {
    return btoa(String.fromCharCode(...crypto.getRandomValues(new Uint8Array(32))))
  }

  /** The same one until the app closes; it is never stored. */
  getCachedRandomKey(): string {
    this.key ||= this.generateRandomKey()
    return this.key
  }

  /** @param data in Base64: the initialisation vector and what was enciphered */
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
      throw new Error(`It can't be deciphered: ${error}`)
    }
  }
}

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (char) => char.charCodeAt(0))

export const AESCryptoUtil = new AESCrypto()
