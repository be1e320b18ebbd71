let voicesLoaded: Promise<unknown> | undefined
/** Incremented by `stopSpeakingAloud`, which also cancels texts that are still waiting for a voice. */
let stopCount = 0
/** The current text, then the browser's queue. Without a reference to it, an utterance may never fire `end`. */
const queue: { utterance: SpeechSynthesisUtterance; end: () => void }[] = []
let stuckTimer: ReturnType<typeof setTimeout> | undefined
/** Some phones still use these outdated codes. */
const legacyLanguageCodes: Record<string, string> = { in: 'id', tl: 'fil' }

/**
 * Reads a text aloud, and resolves when that is finished. `onStart` gets a promise for that moment, too. If the device
 * has no voice for the language, resolves immediately without calling `onStart`.
 */
export async function speakAloud(
  text: string,
  language: string,
  onStart: (finished: Promise<void>) => void,
): Promise<void> {
  const code = baseLanguage(language)
  const initialStopCount = stopCount
  const voice = (await loadVoices()).find(({ lang }) => baseLanguage(lang).startsWith(code))
  if (!voice || initialStopCount !== stopCount) return
  const finished = new Promise<void>((resolve) => {
    const utterance = new SpeechSynthesisUtterance(text)
    utterance.voice = voice
    utterance.lang = voice.lang
    const entry = { utterance, end: resolve }
    utterance.onend = utterance.onerror = () => {
      const index = queue.indexOf(entry)
      if (index < 0) return
      queue.splice(index, 1)
      resolve()
      if (index === 0) restartStuckTimer()
    }
    queue.push(entry)
    if (queue.length === 1) restartStuckTimer()
    speechSynthesis.speak(utterance)
  })
  onStart(finished)
  await finished
}

export function stopSpeakingAloud(): void {
  stopCount++
  clearTimeout(stuckTimer)
  globalThis.speechSynthesis?.cancel()
  for (const { end } of queue.splice(0)) end()
}

/** Stops long texts for which some browsers never fire `end`, so that speech recognition can safely resume. */
function restartStuckTimer(): void {
  clearTimeout(stuckTimer)
  const [current] = queue
  if (!current) return
  const stuckTimeout = 20_000 + 300 * current.utterance.text.length
  stuckTimer = setTimeout(stopSpeakingAloud, stuckTimeout)
}

/** Strips the country from tags such as "pt-BR", or "in_ID" as some phones write them. */
function baseLanguage(language: string): string {
  const [code = ''] = language.split(/[-_]/)
  return legacyLanguageCodes[code] ?? code
}

/** Browsers only start loading voices on the first call of `getVoices`, and return an empty list until then. */
async function loadVoices(): Promise<SpeechSynthesisVoice[]> {
  const { speechSynthesis } = globalThis
  if (!speechSynthesis) return []
  const loadedVoices = speechSynthesis.getVoices()
  if (loadedVoices.length > 0) return loadedVoices
  voicesLoaded ??= new Promise((resolve) => {
    speechSynthesis.addEventListener('voiceschanged', resolve, { once: true })
    setTimeout(resolve, 1000)
  })
  await voicesLoaded
  return speechSynthesis.getVoices()
}
