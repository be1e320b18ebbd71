import { isIOS } from '../device/isIOS'

/**
 * An iPhone reads nothing aloud until a tap has made it read something: it does here, and is silenced at once. To be called
 * in that tap, before anything takes time.
 */
export function unlockSpeechSynthesis(): void {
  const { speechSynthesis } = globalThis
  // Whoever speaks is allowed to.
  if (!isIOS() || !speechSynthesis || speechSynthesis.speaking) return
  speechSynthesis.speak(new SpeechSynthesisUtterance(''))
  speechSynthesis.cancel()
}
