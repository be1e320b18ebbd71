/*
 * Decides whether a chat message is mere small talk and, if so, which kind of answer it gets. A
 * message is first cut down to its words, then looked up among the exact messages of the language
 * files, then tried against an ordered list of patterns, and at last searched for thanks and for
 * sorrow. The lookup table and the patterns are built once, when the module loads, and mix all
 * languages, so no language has to be known. Stripping a greeting and spotting a question work on
 * the raw text and can be called on their own.
 */
import { type Language, languages, speechIn } from './speech'
import { no, type Words } from './yes'

/** What people say to anybody, by the answer that it gets. */
export type SmallTalk =
  'hello' | 'heard' | 'well' | 'able' | 'cost' | 'thanks' | 'bye' | 'fine' | 'joke' | 'unable' | 'sorry'

/**
 * Pattern source rather than a finished pattern, because both the "hello" kind and `opening` build
 * it into larger ones. They have to wrap it in a group, or its top-level bars would split the
 * pattern around it. Entries are in lower case and rely on the `i` flag there.
 */
const greeting =
  'hi+|hey+|hello|hiya|yo|good (?:morning|evening|afternoon)|hola|buenos días|buenas(?: tardes)?|oi|olá|bom dia|boa tarde|salut|bonjour|bonsoir|coucou|hallo|moin|servus|guten (?:morgen|tag|abend)|halo|hai|selamat (?:pagi|siang|sore|malam|petang)|magandang (?:umaga|hapon|gabi)|kumusta|xin chào|chào(?: bạn)?|こんにちは|やあ|おはよう(?:ございます)?|こんばんは|안녕(?:하세요)?|你好|您好|嗨|早上好|สวัสดี(?:ครับ|ค่ะ)?|หวัดดี'

/**
 * The arguments are pattern source, so backslashes in them are doubled. The inner group makes `^`
 * and `$` hold for every alternative; without it, they would bind to the first and the last one.
 * There is no `g` flag, so repeated `test` calls start from the beginning each time.
 */
const whole = (...words: string[]) => new RegExp(`^(?:${words.join('|')})$`, 'iu')
/** "Haha, ok" */
const upToThree = (...words: string[]) => whole(`(?:(?:${words.join('|')})(?: |$)){1,3}`)

/** The first that fits. Most are whole messages. */
const kinds: [SmallTalk, Words][] = [
  [
    'heard',
    /\byou hear (?:me|us)(?: (?:now|well|ok(?:ay)?|all ?right))*$|\bme (?:oyes|escuchas)(?: bien)?$|\bme (?:ouve|escuta)(?: bem)?$|\bm[’']entend(?:s|ez)(?:[- ](?:tu|vous))?(?: bien)?$|\b(?:hörst du|hört ihr) mich(?: gut)?$|\bdu mich (?:gut )?hören$|\b(?:bisa|boleh|kamu|awak) (?:men)?dengar (?:suara )?(?:aku|saya|suaraku)$|\bnaririnig (?:mo|n[’']?[yi]+o) ba ako$|nghe (?:thấy |rõ )?(?:mình|tôi|em|anh) không$|聞こえ(?:て)?(?:る|い?ますか?)$|들(?:려요?|리세요|리나요|리니)$|听得?(?:到|见)(?:我|吗|我吗|我说话吗)$|ได้ยิน(?:ฉัน|ผม|เรา)?(?:ไหม|มั้ย)/iu,
  ],
  [
    'well',
    whole(
      "how (?:are|r) (?:you|u)(?: (?:doing|today|up to))*|what (?:are|r) (?:you|u) (?:doing|up to)|how[’']?s it going|what[’']?s (?:up|new)|wh?assup|cómo estás|qué tal|como vai|como você está|tudo bem",
      "(?:comment )?ça va|comment (?:vas-tu|tu vas)|wie geht(?:[’']?s| es)(?: dir)?|apa k(?:h)?abar|k[au]musta ka|(?:bạn )?(?:có )?khỏe không",
      '(?:お)?元気(?:ですか)?|잘 지내(?:요|세요)?|你好吗|最近怎么样|สบายดี(?:ไหม|มั้ย)|เป็นไงบ้าง',
    ),
  ],
  [
    'able',
    whole(
      "(?:who|what) (?:are you|you are)|(?:what(?:[’']?s| is)|tell (?:me|us)) your name|(?:introduce|explain) yourself|what(?:[’']?s| is) this app(?: for)?|what(?: (?:all|else))? (?:(?:can|do) (?:you|u)|you can) do(?: (?:for (?:me|us)(?: and .+)?|here|in (?:a|this|our) (?:group|chat)))*|(?:what|how) (?:can|could) (?:you|u) help(?: (?:me|us))?(?: with)?|what can (?:i|we) ask(?: you)?|what are you (?:good )?for|what (?:can|do) (?:i|we) do (?:here|with (?:this|you))|(?:i[’']?(?: a)?m )?new here(?: what (?:can|do) i do)?|how (?:do|can) (?:i|we) use (?:this|it|you|this app)|where do (?:i|we) (?:start|begin)|(?:can you )?help(?: (?:me|us))?(?: please)?|how do(?:es)? (?:you|this|it)(?: app)? work|who (?:made|built|created) (?:you|u)|are you (?:an? )?(?:\\w+ )?(?:bot|robot|human|person|ai|real)",
      'quién eres|cómo te llamas|qué (?:puedes|sabes) hacer(?: por (?:mí|nosotros))?|(?:me )?ayuda(?:me|s)?|(?:puedes )?ayudarme|quem é você|qual é (?:o )?seu nome|o que (?:você|vc) (?:pode|sabe|consegue|faz)(?: fazer)?(?: por mim)?|(?:me )?ajuda(?:r)?|(?:pode )?me ajudar',
      "qui es[- ]tu|t[’']es qui|comment tu t[’']appelles|comment t[’']appelles[- ]tu|que (?:peux|sais)[- ]tu faire(?: pour (?:moi|nous))?|(?:qu[’']est-ce que )?tu (?:peux|sais) faire(?: quoi)?(?: pour (?:moi|nous))?|(?:tu peux )?(?:m[’'])?aide[rz]?(?:[- ]moi)?",
      'wer bist du|wie heißt du|was (?:kannst|machst) du(?: (?:so|alles|für (?:mich|uns)|tun))*|(?:kannst du )?(?:mir |uns )?(?:helfen|hilfe)|hilf mir|sprichst du (?:auch )?deutsch|hablas español|(?:você )?fala português|(?:tu )?parles(?:-tu)? français',
      '(?:kamu|kau) (?:bisa|boleh) (?:apa|bantu)(?: saja)?|apa (?:saja )?yang (?:bisa|boleh) (?:kamu|awak|anda) (?:lakukan|buat)|siapa (?:nama ?)?(?:kamu|mu|awak|anda)|tolong|bantu(?:an)?|ano(?:ng)? (?:ang )?kaya mo(?:ng gawin)?|sino ka|ano(?:ng)? (?:ang )?pangalan mo|tulong',
      'bạn (?:có thể )?làm được (?:những )?gì|bạn là ai|bạn tên (?:là )?gì|giúp(?: mình| tôi)?|何ができ(?:る|ますか)|(?:あなたは)?誰(?:ですか)?|(?:お)?名前は(?:何(?:ですか)?)?|助けて|(?:뭐|무엇을?)(?:를)? ?할 수 있(?:어|어요|니|나요)|누구(?:야|세요)|이름이 (?:뭐야|뭐예요)|도와 ?줘(?:요)?',
      '你(?:能|会|可以)(?:帮我)?(?:做|干)?(?:些)?什么|你是谁|你叫什么(?:名字)?|帮助|帮帮我|ทำอะไรได้บ้าง|(?:คุณ|เธอ)(?:คือ|เป็น)ใคร|(?:คุณ|เธอ)ชื่ออะไร|ช่วยด้วย',
    ),
  ],
  [
    'able',
    /(?<!\p{L})(?:tell (?:me|us) (?:.* )?about (?:you(?:rself|r .*)?|zorvi|this app)|(?:cuénta|hábla)\S+ .* (?:ti|zorvi)|(?:fal[ae]|cont[ae]) .* (?:você|vc|zorvi)|parlez?[- ].* (?:toi|vous|zorvi)|erzähle? .* (?:dir|dich|zorvi)|cerita\S+ .* (?:kamu|diri|dirimu|awak|zorvi)|magkwento .* (?:iyo|zorvi)|kể .*về (?:bạn|zorvi)(?: đi)?)$|^(?:あなた|自分|zorvi)(?:のこと|について).*教えて\S*$|^自己紹介(?:して\S*)?$|^(?:너|자신|zorvi)에 대해.*(?:알려|말해|얘기해)|^자기 ?소개 ?(?:해|부탁)|^(?!我).*介绍(?:一下)?(?:你|自己|你自己|zorvi)吧?$|^แนะนำตัว/iu,
  ],
  // Where the name comes first, it has been taken off.
  [
    'able',
    /^(?:(?:(?:what|who)(?:[’']?s| is)|(?:qué|quién) es|(?:o que|quem) é(?: o)?|qui est|c[’']est quoi|w(?:as|er) ist|(?:apa|siapa)(?: itu)?|ano ang|sino si) zorvi|って(?:何|なに|誰)(?:ですか)?|[가는] (?:뭐|누구)\S*|là (?:gì|ai)|是(?:什么|谁)|คือ(?:อะไร|ใคร))$/iu,
  ],
  [
    'cost',
    /(?<!\p{L}|carbon )(?:credits|créditos|crédits)(?!\p{L})|(?<!\p{L})(?:is (?:it|this|that|this app|everything|zorvi) (?:really |all )?free|costs? (?:anything|money)|how much (?:is|are|do|does|will|would) (?:it|this|that|one|they|you)(?: cost)?|what (?:do|does|will) (?:it|this|that|they) cost|what(?:[’']?s| is) the price|^es gratis|cuánto (?:cuesta|vale)(?: est?o)?|^é (?:de graça|grátis|gratuito)|quanto custa(?: isso)?|^c[’']est (?:gratuit|payant|combien)|combien ça coûte|ça coûte combien|(?:was|wie ?viel) kostet (?:das|es)|kostet (?:das|es) (?:et)?was|ist (?:das|es) (?:kostenlos|umsonst)|gratis (?:n?gg?ak|tidak|kah)|(?:ini|itu) (?:gratis|percuma)|berapa (?:harga|biaya)nya|berapa harga|libre ba(?: ito)?|magkano(?: ba)?(?: ito)?|miễn phí không|bao nhiêu tiền|giá bao nhiêu)$|^(?:無料|いくら)(?:です|なの|かかります)?か?$|^(?:무료|공짜|얼마)(?:야|예요|인가요)$|免费的?吗$|^(?:这个?)?(?:要)?多少钱$|^(?:要|收)钱吗$|^ฟรี(?:ไหม|มั้ย)$|^(?:ราคา)?เท่าไหร่$/iu,
  ],
  [
    'hello',
    whole(
      `(?:${greeting})(?: (?:there|all|everybody|everyone|again|zusammen))*|(?:nice|good|great) to (?:meet|see) (?:you|u)(?: too)?|(?:(?:are|r) )?(?:you|u) (?:there|free|awake|online)|(?:is )?(?:any|some)(?:one|body) (?:there|here)`,
    ),
  ],
  [
    'bye',
    whole(
      '(?:good ?)?night(?: night)?|(?:good)?bye+|see (?:you|ya)(?: (?:later|soon|tomorrow))?|adiós|chao|buenas noches|hasta (?:luego|mañana|pronto)|tchau|boa noite|até (?:logo|amanhã)|au revoir|bonne nuit|à (?:plus|demain|bientôt)',
      'tschüss|tschüß|ciao|gute nacht|bis (?:bald|morgen|später|dann)|selamat tidur|sampai (?:jumpa|nanti|besok)|jumpa lagi|paalam|tạm biệt|(?:chúc )?ngủ ngon|おやすみ(?:なさい)?|またね|バイバイ|잘 ?자(?:요)?|안녕히 (?:가|계)세요|晚安|再见|拜拜|ราตรีสวัสดิ์|ฝันดี|บาย',
    ),
  ],
  [
    'fine',
    upToThree(
      'ok(?:ay)?|oke|k+|yes|yeah|yep|sure|nothing|(?:ha)+h?|(?:he)+|lo+l|cool|nice|great|good|hm+|a+h+|o+h+|wow|al(?:l )?right|got it|i see|sorry',
      "sí|vale|nada|de acuerdo|sim|beleza|oui|rien|d[’']accord|ja|nichts|passt|alles klar|genau|ya|iya|baik|oo|wala|sige|có|thôi|được",
      'はい|了解|わかった|네|응|알겠어(?:요)?|好(?:的)?|没事|知道了|ใช่|โอเค',
      '',
    ),
  ],
  ['fine', no],
  [
    'joke',
    /^(?:tell|know|another|an?|do you know|got)\b.*\bjokes?\b|^jokes?$|make (?:me|us) laugh|\bchiste|\bpiada|\bblague|\bwitz|\blelucon|\bjenaka|\bmagpatawa|chuyện cười|冗談|ジョーク|농담|笑话|เรื่องตลก/iu,
  ],
  [
    'unable',
    /^(?:(?:can|could|will) you )?(?:please )?(?:remind \w+|wake (?:me|us)|set (?:an?|the|my)\b.*\b(?:timer|alarm|reminder)|(?:call|phone|order|buy|book|reserve|pay|open|turn (?:on|off))\b|(?:play|sing) (?:me |us )?(?:some|an?|the)\b.*\b(?:music|song)|send (?:an?|my|the) (?:e?mail|text|sms))|\b(?:recuérda(?:me|nos)|rappelle-(?:moi|nous)|ingatkan|ipaalala|paalalahanan|reserva|réserve|pesankan|tempahkan)\b|\b(?:me lembr[ae]|lembre-me|erinner[e]? (?:mich|uns)|bestell[e]?|buch[e]? (?:mir|uns)|ruf[e]?)\b|^(?:nhắc|pide|commande)(?!\p{L})|リマインド|思い出させて|予約して|注文して|알람|알려 ?줘|예약해|주문해|提醒|订(?:一|个|餐|票)|เตือน(?:ฉัน|ผม|เรา|ด้วย)|ช่วย(?:จอง|สั่ง)/iu,
  ],
]

/**
 * Searched for anywhere in the raw text. The Latin words end with `(?!\p{L})` because `\b` knows
 * only ASCII letters and would not see the end of "murió" before a space. The alternatives after
 * that group have no boundaries at all, as scripts without spaces need.
 */
const sorrows =
  /\b(?:died|passed away|funeral|broke up|lost my (?:job|mum|mom|dad|dog|cat)|heartbroken|(?:i[’']?m|i am|so|feel) (?:\w+ )?(?:sad|sick|lonely)|crying|hurts|gestorben|traurig|krank|einsam|tut (?:mir )?weh|murió|triste|enferm[oa]|duele|morreu|doente|dói|est mort|malade|meninggal|sedih|sakit|namatay|malungkot|masakit)(?!\p{L})|qua đời|buồn|bị (?:ốm|đau)|เศร้า|ป่วย|เสียชีวิต|亡くな|悲しい|つらい|辛い|病気|돌아가셨|슬퍼|슬프|아파|去世|难过|伤心|生病/iu

/**
 * Praise such as "well done" counts as thanks too. "obrigad" has no boundary at its end, so it
 * covers both "obrigado" and "obrigada". A match may stand anywhere in a text, which is why
 * `smallTalkIn` also limits the length and rules out questions.
 */
const thanks =
  /\b(?:thank(?:s| you)|thx|ty|tysm|perfect|great job|well done|danke|merci|gracias|terima kasih|makasih|salamat)\b|obrigad|cảm ơn|ありがとう|고마워|고맙|감사|谢谢|ขอบคุณ/iu

/** Longer ones say more than thanks. */
const longestThanks = 50

/**
 * Marks are kept along with letters, because Thai vowel signs and tones are marks and words would
 * fall apart without them. Since punctuation is gone, "Haha, ok!" becomes "Haha ok", and the
 * patterns in `kinds` can end with a plain `$`.
 */
const spaced = (text: string) => text.replace(/[^\p{L}\p{M}\p{N}’'-]+/gu, ' ').trim()
/**
 * Makes "What's up?" and "WHAT’S UP" the same key, "what’s up". The keys of `phrases` and the text
 * looked up there both have to pass through here, or they would miss each other.
 */
const normalized = (text: string) => spaced(text).toLowerCase().replaceAll("'", '’')

/** Whole messages from all language files, normalized. */
const phrases = new Map(
  languages.flatMap((language) =>
    Object.entries(speechIn(language).smallTalk).flatMap(([kind, messages]) =>
      messages.map((message) => [normalized(message), kind as SmallTalk] as const),
    ),
  ),
)

/**
 * Takes the raw message and returns undefined if it is no small talk. The checks go from narrow to
 * loose: whole messages and specific patterns first, then single words found anywhere in the text.
 */
export function smallTalkIn(text: string): SmallTalk | undefined {
  // Both forms are needed below. "Hello Zorvi" fits the greeting pattern only as `bare`, "Hello",
  // while "What is Zorvi" fits its pattern only with the name still in it.
  const said = spaced(text)
  // "What is Zorvi?" speaks of it, and "Thanks, Zorvi" to it.
  const bare = spaced(said.replace(/(?<!\p{L})zorvi(?!\p{L})/giu, ' '))
  // An exact message from the language files beats every pattern. After that, the order of `kinds`
  // decides, and each entry is tried on both forms before the next one gets its turn. "Tell me a
  // joke about yourself" fits both "able" and "joke", and becomes "able" because that entry comes
  // earlier.
  const kind =
    phrases.get(normalized(bare)) ?? kinds.find(([, words]) => words.test(bare) || words.test(said))?.[0]
  // The length counts the raw text, punctuation included. The question check uses the English
  // words whatever the language is, but a question mark counts in any. So "Can you say thank you
  // in Thai" isn't taken for thanks.
  const isThanks = text.length <= longestThanks && !isQuestion(text, 'en') && thanks.test(text)
  // A specific kind outranks thanks: "Thanks, is it free" holds both and gets the answer about
  // cost.
  if (kind) return kind
  if (isThanks) return 'thanks'
  return !/[?？]/.test(text) && sorrows.test(text) ? 'sorry' : undefined
}

/** "Tell me who won" asks. */
const asking =
  '(?:(?:can|could|would|will) you )?(?:please )?(?:(?:tell|show) (?:me|us)|explain(?: to (?:me|us))?)(?= (?:who|what|how|why)\\b)'

/**
 * Eats any run of greetings, fillers, the name and "tell me" with the punctuation between them:
 * "Hey Zorvi, what can you do?" leaves "what can you do?". The lookaheads at the end demand that
 * something is left to say, so "Hello" and "Hi there!" stay whole. The name is listed there again
 * because the pattern could otherwise give it back and cut "Hey Zorvi" down to "Zorvi". "Zorvi is
 * great" keeps its subject, and `(?!\p{L})` keeps "hi" from being cut off "hiking".
 */
const opening = new RegExp(
  `^(?:(?:${asking}|${greeting}|ok(?:ay)?|please|actually|h+m+|u+h+m*|o+h+|a+h+|zorvi(?! (?:is|was|has|will)\\b))(?!\\p{L})[\\s,.!…，。！、]*)+(?=[\\p{L}\\p{N}¿])(?!(?:there|all|everybody|everyone|again|zusammen|zorvi)\\P{L}*$)`,
  'iu',
)

/** "Hey Zorvi, what can you do?" is no greeting. */
export const withoutGreeting = (text: string) => text.replace(opening, '')

/**
 * Where question words open a sentence, the patterns are tied to the start. Thai, Japanese,
 * Korean, Chinese and Vietnamese are searched inside or at the end, so "元気ですか" is a question by
 * its last か. Spanish, Portuguese and French use `(?!\p{L})` instead of `\b`, which fails after
 * "qué". `isQuestion` takes an entry for granted, so a new language needs one, though `Partial`
 * lets the compiler accept the table without it.
 */
const questions: Partial<Record<Language, RegExp>> = {
  en: /^(?:who|what|which|when|where|why|how|is|are|was|were|do|does|did|can|could|would|should|will|has|have|any|recommend|suggest|translate|define|ideas?|(?:give|show) (?:me|us))\b|^(?:who|what|when|where|how)[’']?s\b/i,
  id: /^(?:apa|siapa|kapan|di mana|mengapa|kenapa|bagaimana|gimana|berapa)\b/i,
  ms: /^(?:apa|siapa|bila|di mana|mengapa|kenapa|bagaimana|berapa)\b/i,
  th: /(?:ไหม|มั้ย|อะไร|ใคร|เมื่อไหร่|ที่ไหน|ทำไม|ยังไง|เท่าไหร่)/,
  ja: /(?:か|の)[。\s]*$|(?:何|誰|いつ|どこ|なぜ|どう)/,
  ko: /(?:까|나요|니)[.\s]*$|(?:뭐|누구|언제|어디|왜|어떻게)/,
  zh: /(?:吗|呢)[。\s]*$|(?:什么|谁|哪|为什么|怎么|几)/,
  de: /^(?:wer|was|wann|wo|warum|wieso|wie|welche[rs]?|ist|sind|kann|gibt)\b/i,
  es: /^(?:quién|qué|cuándo|dónde|por qué|cómo|cuál|cuánto)(?!\p{L})/iu,
  pt: /^(?:quem|o que|que|quando|onde|por que|como|qual|quanto)(?!\p{L})/iu,
  fr: /^(?:qui|que|quand|où|pourquoi|comment|quel(?:le)?s?|combien|est-ce|qu[’'])(?!\p{L})/iu,
  fil: /^(?:ano|sino|kailan|saan|bakit|paano|ilan|magkano)\b/i,
  vi: /(?:gì|ai|khi nào|ở đâu|tại sao|thế nào|bao nhiêu|không)[.\s]*$/i,
}

/** With a question mark or without, as people type. */
export const isQuestion = (text: string, language: Language) =>
  /[?？]/.test(text) || questions[language]!.test(text.replace(/^[¿\s]+/, ''))
