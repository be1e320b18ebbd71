import { isIOS } from '../device/isIOS'

/**
 * iOS blocks speech synthesis until it has been used in a tap handler once. Call this there, before any `await`: it
 * speaks an empty text and cancels it.
 */
export function unlockSpeechInTapHandler(): void {
  const { speechSynthesis } = globalThis
  // If something is being read, speech synthesis is unlocked already.
  if (!isIOS() || !speechSynthesis || speechSynthesis.speaking) return
  speechSynthesis.speak(new SpeechSynthesisUtterance(''))
  speechSynthesis.cancel()
}
