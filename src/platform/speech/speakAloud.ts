let firstVoices: Promise<unknown> | undefined
/** Counts the times at which everything was to be silent. */
let silences = 0
/** What is being read, and behind it what waits in the browser, which forgets to tell the end of what nobody holds. */
const queue: { utterance: SpeechSynthesisUtterance; end: () => void }[] = []
let tooLate: ReturnType<typeof setTimeout> | undefined
/** Phones still call some languages by them. */
const formerNames: Record<string, string> = { in: 'id', tl: 'fil' }

/**
 * Reads a text to the user. Resolves when it is over, at once on a device that has no voice for the language. Only where
 * there is one, `whileSpeaking` is told, as the voice begins, when that is over.
 */
export async function speakAloud(
  text: string,
  language: string,
  whileSpeaking: (isOver: Promise<void>) => void,
): Promise<void> {
  const family = familyOf(language)
  const silence = silences
  const voice = (await voices()).find(({ lang }) => familyOf(lang).startsWith(family))
  if (!voice || silence !== silences) return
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
      if (place === 0) watchFirst()
    }
    if (queue.push(reading) === 1) watchFirst()
    speechSynthesis.speak(utterance)
  })
  whileSpeaking(isOver)
  await isOver
}

export function stopSpeakingAloud(): void {
  silences++
  clearTimeout(tooLate)
  globalThis.speechSynthesis?.cancel()
  for (const { end } of queue.splice(0)) end()
}

/** Some browsers never say that a long text is over. Whoever goes on listening then mustn't hear the rest. */
function watchFirst(): void {
  clearTimeout(tooLate)
  if (queue[0]) tooLate = setTimeout(stopSpeakingAloud, 20_000 + 300 * queue[0].utterance.text.length)
}

/** Without the country, which phones write as in "in_ID". */
function familyOf(language: string): string {
  const [family = ''] = language.split(/[-_]/)
  return formerNames[family] ?? family
}

/** Browsers begin to look for them when they are first asked, and then answer that there are none. */
async function voices(): Promise<SpeechSynthesisVoice[]> {
  const { speechSynthesis } = globalThis
  if (!speechSynthesis) return []
  const known = speechSynthesis.getVoices()
  if (known.length > 0) return known
  firstVoices ??= new Promise((resolve) => {
    speechSynthesis.addEventListener('voiceschanged', resolve, { once: true })
    setTimeout(resolve, 1000)
  })
  await firstVoices
  return speechSynthesis.getVoices()
}
