/** Reads a text to the user. Resolves when it is over, at once on a device that has no voice for the language. */
export function speakAloud(text: string, language: string): Promise<void> {
  const { speechSynthesis } = globalThis
  const [family] = language.split('-')
  const voice = speechSynthesis?.getVoices().find(({ lang }) => lang.startsWith(family!))
  if (!voice) return Promise.resolve()
  return new Promise((resolve) => {
    const utterance = new SpeechSynthesisUtterance(text)
    utterance.voice = voice
    utterance.lang = voice.lang
    utterance.onend = utterance.onerror = () => resolve()
    speechSynthesis.speak(utterance)
  })
}

export const stopSpeakingAloud = () => globalThis.speechSynthesis?.cancel()
