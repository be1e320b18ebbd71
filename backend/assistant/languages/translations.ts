import { readFileSync } from 'node:fs'
import type { Subject } from '../products/subjects'
import type { SmallTalkKind } from './detectSmallTalk'
import type en from './en.json'

/** The app's own languages, and German. */
export const languages = [
  'en',
  'es',
  'pt',
  'fr',
  'de',
  'id',
  'ms',
  'fil',
  'vi',
  'th',
  'ja',
  'ko',
  'zh',
] as const
export type Language = (typeof languages)[number]

export type PhraseKey = keyof (typeof en)['words']

/** The assistant's texts in a language. English has many more answers, see `CannedAnswers`. */
interface Translations {
  /** With placeholders such as `{topic}`. */
  words: Record<PhraseKey, string>
  /** Lists are used in turn. `{name}` stands for the asker's name. */
  answers: (typeof en)['answers']
  subject: Omit<Subject, 'about' | 'scenes'>
  /** Whole messages, in addition to the patterns in `detectSmallTalk.ts`. In short ones, `*` stands for other words. */
  smallTalk: Partial<Record<SmallTalkKind, string[]>>
}

const translationsByLanguage = new Map(
  languages.map((language) => {
    const text = readFileSync(new URL(`./${language}.json`, import.meta.url), 'utf8')
    return [language, JSON.parse(text) as Translations]
  }),
)

export const translationsFor = (language: Language): Translations => translationsByLanguage.get(language)!

export function translate(
  language: Language,
  phrase: PhraseKey,
  values: Record<string, string> = {},
): string {
  return translationsFor(language).words[phrase].replace(
    /\{(\w+)\}/g,
    (placeholder, name) => values[name] ?? placeholder,
  )
}

export const parseLanguageCode = (code: unknown): Language =>
  languages.find((language) => language === String(code).split('-')[0]) ?? 'en'

/** Characters that identify a language. Kana come before Han, because Japanese uses both. */
const uniqueScripts: [RegExp, Language][] = [
  [/[\u3040-\u30ff]/, 'ja'],
  [/[\u3131-\u318e\uac00-\ud7af]/, 'ko'],
  [/[\u0e00-\u0e7f]/, 'th'],
  [/\p{Script=Han}/u, 'zh'],
  [/[ăđơưạảấầẩẫậắằẳẵặẹẻẽếềểễệỉịọỏốồổỗộớờởỡợụủứừửữựỳỵỷỹ]/i, 'vi'],
]

/** Common words that nearly every sentence contains. */
const stopWords: Partial<Record<Language, string>> = {
  en: 'a an the and of for with about on in at is are what how who where when which can could you me us we i please thanks make draw create find to my our your it this that does should would have there any some show tell give need want do u r im be go like up out get know speak whats lets dont cant one two who’s research search will may',
  es: 'el la los las un una unos de del en para por con sobre que qué cómo cuál dónde puedes podrías haz hazme haznos nos me hola gracias quiero dibuja busca investiga es está son tu mi nuestro nuestra nuestras nuestros muestra muéstrame cuando cuándo hacer hoy mañana eres estás estoy soy tengo a al y te voy va como lo',
  pt: 'o a os as um uma de do da dos das em para por com sobre que como qual onde você pode poderia faça nos me oi olá obrigado obrigada quero desenhe busque pesquise é são meu minha nosso nossa nossas mostre mostra você vocês não quando hoje amanhã fazer preciso eu tô tá vc vcs pra aí isso tem vou busca procura pesquisa faz gente quem te muito foi novo',
  fr: 'le la les un une des de du en au aux pour par avec sur que quoi comment quel quelle où tu peux pourrais fais nous moi me je bonjour salut merci dessine cherche recherche écris faites dessinez cherchez vous est es ce cette ça va mon ma mes nos notre montre pas ne qui quand demain j c l d qu on a il elle ils suis trop combien oui y go as con mdr',
  de: 'der die das den dem ein eine einen und von für mit über auf im in am ist sind was wie wer wo wann welche kannst könntest du mir uns wir ich bitte danke hallo mach male mal such in recherchiere erstelle zeichne zeichnen machen sie schreib dich mich mein meine dein unser unsere zeig gibt es habe haben hast hat nicht kein keine noch heute morgen zum zur sprichst deutsch muss bist dir hab ne',
  id: 'yang dan di ke dari untuk dengan tentang apa bagaimana siapa bisa kamu aku kita kami tolong terima kasih buat buatkan gambarkan carikan halo gimana presentasi saya anda boleh lukis tak lah ni macam nggak gak aja bikin bikinin buatin cariin gambarin dong deh sih nih ga udah dah banget thanks y',
  ms: 'tu yang dan di ke dari untuk dengan tentang apa bagaimana siapa boleh awak anda saya kita kami tolong terima kasih buat buatkan lukis carikan nak macam slaid pembentangan sediakan mahu perlukan filem imej la lah tak dah pasal jom je sila kena esok aku ni sape korang weh thank thanks search',
  fil: 'ang ng mga sa para tungkol at ano paano sino saan pwede puwede mo ako kami tayo natin salamat gumawa gawan iguhit hanapin kumusta po ba ko naman yung kasi nga namin sakin akin opo anong may am search sige thank thanks kita ni to go kung nyo',
  vi: 'xin chào cảm ơn bạn mình là và không gì nhé cho con có làm la gi khong ko',
}
const stopWordSets = Object.entries(stopWords).map(
  ([language, words]) => [language as Language, new Set(words.split(' '))] as const,
)

export const isStopWord = (word: string) => stopWordSets.some(([, words]) => words.has(word.toLowerCase()))

const linkPattern = /(?:https?:\/\/|www\.)\S+|(?<![\w.@-])[\w.@-]+\.(?:com|org|net|[a-z]{2})(?!\w)\S*/gi

/** Hides URLs, because the words in them don't tell anything about the message. */
export const maskLinks = (text: string) => text.replace(linkPattern, 'URL')

/**
 * Detects the language of a message. `fallback` is the language of the user's app, for messages that are too short to
 * tell.
 */
export function detectLanguage(message: string, fallback: Language = 'en'): Language {
  const text = maskLinks(message)
  const script = uniqueScripts.find(([letters]) => letters.test(text))
  if (script) {
    // A few words of Japanese may contain no kana.
    const mayBeJapanese = script[1] === 'zh' && fallback === 'ja' && text.length < 9
    return mayBeJapanese ? 'ja' : script[1]
  }
  const words = text.toLowerCase().match(/\p{L}+/gu) ?? []
  // Single letters may be the answers to a quiz.
  if (words.every((word) => word.length === 1)) return fallback
  const counts = stopWordSets.map(([language, stopWords]) => {
    const count = words.filter((word) => stopWords.has(word)).length
    // In a tie, the fallback wins.
    return [language, count + (language === fallback && count ? 0.5 : 0)] as const
  })
  const [language, count] = counts.reduce((best, next) => (next[1] > best[1] ? next : best))
  return count ? language : fallback
}
