let voicesLoaded: Promise<unknown> | undefined
/** Counts the times at which everything was to be silent. */
let stopCount = 0
/** What is being read, and behind it what waits in the browser, which forgets to tell the end of what nobody holds. */
const queue: { utterance: SpeechSynthesisUtterance; end: () => void }[] = []
let stuckTimer: ReturnType<typeof setTimeout> | undefined
/** Phones still call some languages by them. */
const legacyLanguageCodes: Record<string, string> = { in: 'id', tl: 'fil' }

/**
 * Reads a text to the user. Resolves when it is over, at once on a device that has no voice for the language. Only where
 * there is one, `whileSpeaking` is told, as the voice begins, when that is over.
 */
export async function speakAloud(
  text: string,
  language: string,
  whileSpeaking: (isOver: Promise<void>) => void,
): Promise<void> {
  const family = baseLanguage(language)
  const silence = stopCount
  const voice = (await loadVoices()).find(({ lang }) => baseLanguage(lang).startsWith(family))
  if (!voice || silence !== stopCount) return
  const isOver = new Promise<void>((resolve) => {
    const utterance = new SpeechSynthesisUtterance(text)
    utterance.voice = voice
    utterance.lang = voice.lang
    const reading = { utterance, end: resolve }
    utterance.onend = utterance.onerror = () => {
      const place = queue.indexOf(reading)
      if (place < 0) return
      queue.splice(place, 1)
      resolve()
      if (place === 0) restartStuckTimer()
    }
    if (queue.push(reading) === 1) restartStuckTimer()
    speechSynthesis.speak(utterance)
  })
  whileSpeaking(isOver)
  await isOver
}

export function stopSpeakingAloud(): void {
  stopCount++
  clearTimeout(stuckTimer)
  globalThis.speechSynthesis?.cancel()
  for (const { end } of queue.splice(0)) end()
}

/** Some browsers never say that a long text is over. Whoever goes on listening then mustn't hear the rest. */
function restartStuckTimer(): void {
  clearTimeout(stuckTimer)
  if (queue[0]) stuckTimer = setTimeout(stopSpeakingAloud, 20_000 + 300 * queue[0].utterance.text.length)
}

/** Without the country, which phones write as in "in_ID". */
function baseLanguage(language: string): string {
  const [family = ''] = language.split(/[-_]/)
  return legacyLanguageCodes[family] ?? family
}

/** Browsers begin to look for them when they are first asked, and then answer that there are none. */
async function loadVoices(): Promise<SpeechSynthesisVoice[]> {
  const { speechSynthesis } = globalThis
  if (!speechSynthesis) return []
  const known = speechSynthesis.getVoices()
  if (known.length > 0) return known
  voicesLoaded ??= new Promise((resolve) => {
    speechSynthesis.addEventListener('voiceschanged', resolve, { once: true })
    setTimeout(resolve, 1000)
  })
  await voicesLoaded
  return speechSynthesis.getVoices()
}
