/** Words that a whole message can consist of. */
export interface Words {
  test(text: string): boolean
}

/** Whole words, where words are written apart. */
const oneOf = (lists: string[], flags: string) =>
  new RegExp(`(?<!\\p{sc=Latin})(?:${lists.join('|')})(?!\\p{sc=Latin})`, `${flags}isu`)

/**
 * Nothing but such words and those that may stand beside them, however many, and no question: "Bitte?". Each is taken out
 * where it stands: a long row of them can be read in one way only.
 */
function only(words: string[], besides: string[]): Words {
  const own = oneOf(words, '')
  const all = oneOf([...words, ...besides], 'g')
  return { test: (text) => own.test(text) && !/[\p{L}\p{N}?？]/u.test(text.replace(all, '')) }
}

const polite = [
  "please|zorvi|por favor|s[’']il (?:te|vous) pla[iî]t|stp|doch|dong|tolong|po|nga|nhé|đi|ạ",
  'です|ます|ね|よろしく|よ|ください|요|해|드려|드립니다|주세요|줘|的|啊|吧|请|ครับ|ค่ะ|นะ|เลย',
]
const thanks =
  'thanks|thank you|danke|gracias|obrigad[oa]|merci|makasih|terima kasih|salamat|cảm ơn|ありがとう(?:ございます)?|고마워|감사합니다|谢谢|ขอบคุณ'
const pleased =
  "that(?:[’']d| would) be (?:great|lovely|nice|perfect)|sería genial|seria ótimo|ce serait (?:super|génial)|das wäre (?:toll|super|schön)"

/** A yes says nothing else: what comes after it may cost. */
export const yes = only(
  [
    // Behind a plain yes only: "thanks 👍" and "vale, gracias" end the matter.
    `(?:${thanks})(?<=(?<!\\p{L})(?:yes|yeah|yep|sure|sí|sim|oui|ja|iya|oo|opo|có|vâng|đồng ý|はい|うん|네|예|응|是的|好的?|ใช่|be (?:great|lovely|nice|perfect))(?!\\p{sc=Latin}).+)`,
    '(?:why not|por qué no|por que não|pourquoi pas|warum nicht)[\\s?]*',
    "yes|yeah|yep|yup|sure|ok(?:ay|ey?)?|please|begin|do(?: it| that)?|go (?:ahead|for it)|of course|absolutely|definitely|sounds (?:good|great)|(?:good|great) idea|let[’']?s do it|make (?:it|them)",
    'sí|si|claro(?: que (?:sí|sim?))?|(?<!ya )(?:vale|empieza)|dale|adelante|hazl[oa]s?|por supuesto|buena idea',
    'sim|pode(?: ser| começar| fazer)?|quero|com certeza|boa ideia',
    "oui|ouais|volontiers|vas-y|allez-y|commence|d[’']accord|bien sûr(?: que oui)?|avec plaisir|bonne idée",
    'ja(?<!ja\\P{L}+ja)|jo|(?:sehr )?gerne?|(?:na )?klar|natürlich|bitte|mach (?:das|mal|sie)|fang an|los|gute idee',
    'ya(?:(?<=^\\P{L}*ya)\\P{L}+(?:makasih|terima kasih))?|iya|boleh|mau|mahu|nak|lanjut|mulai?|buatkan|sila|tentu(?: s?aja)?',
    'oo|opo|sige(?: na)?|(?:simulan|gawin)(?: mo)?(?: na)?|siyempre',
    'có|vâng|dạ|ừ|được|làm|bắt đầu|đồng ý|tất nhiên',
    'ใช่|ได้|เอา|เริ่ม|ดี|ตกลง|โอเค|แน่นอน|ทำเลย|(?<!\\p{sc=Thai})(?:ครับ|ค่ะ)',
    'はい|うん|ええ|ぜひ|是非|もちろん|(?:それで)?お願いし?|作って|始めて|オッケー|いい(?!です(?![ねよ]))',
    '네|넵|예|응|그래|좋아|좋습니다|좋은 생각이에|물론(?:이죠)?|만들어|시작|부탁(?:합니다)?|그렇게 해|오케이',
    '好|可以|行|要|是|对|嗯|当然|开始|做吧|没问题',
    '👍|👌',
    pleased,
  ],
  polite,
)

/** "That would be nice" is a yes to whom it is said: without a mention, it may be about a friend’s idea. */
export const pleasedOnly = only([pleased], [thanks])

export const no = only(
  [
    'no|nope|nah|never|no need|not now|não|non|nein|nee|tidak|n?gg?ak|tak|jangan|hindi|huwag|không',
    'いいえ|いや|いらない|結構|大丈夫|아니|괜찮아|됐어|不[用要了]*|ไม่(?:เป็นไร|ต้อง|เอา)?|👎',
  ],
  [...polite, thanks],
)
