/** Tests a whole message. */
export interface TextMatcher {
  test(text: string): boolean
}

/** Matches whole words in languages with Latin letters. */
const wholeWords = (lists: string[], flags: string) =>
  new RegExp(`(?<!\\p{sc=Latin})(?:${lists.join('|')})(?!\\p{sc=Latin})`, `${flags}isu`)

/**
 * Matches texts with at least one of `words`, and nothing else but `optionalWords`. Not a question like "Bitte?".
 * Removes word by word, because a single pattern for all of them would backtrack catastrophically on long texts.
 */
function onlyWords(words: string[], optionalWords: string[]): TextMatcher {
  const requiredPattern = wholeWords(words, '')
  const allPattern = wholeWords([...words, ...optionalWords], 'g')
  return {
    test: (text) => requiredPattern.test(text) && !/[\p{L}\p{N}?？]/u.test(text.replace(allPattern, '')),
  }
}

// One line for each language, in the order of `languages`; Indonesian and Malay share one.
const politeWords = [
  'please|zorvi',
  'por favor|porfa(?:s|vor)?',
  'pfv?|aí',
  "s[’']il (?:te|vous) pla[iî]t|stp",
  'doch',
  'dong|deh|tuh|tolong|lah?',
  'po|nga|naman',
  // "Làm bạn" is to be friends.
  'nhé|nha|luôn|đi|ạ|(?<=(?:ok|oki|được|thôi) )bạn',
  'ครับ|คับ|ค่ะ|คะ|ค่า+|จ้า+|จ้ะ|นะ|เลย|สิ|ดิ|ๆ',
  'です|まー?す|ね|よろしく|よ|ください|ー',
  '요|해|드려|드립니다|주세요|줘',
  '的|啊|呀|嘞|滴|哒|吧|请|麻烦你?了?|那(?=[好行])|那就(?=[做写开])',
]
const thanksWords = [
  'thanks|thank you',
  'gracias',
  'obrigad[oa]|valeu|vlw',
  'merci',
  'danke',
  'makasih|terima kasih|tq',
  'salamat',
  'c[ảá]m ơn',
  'ขอบคุณ',
  'ありがとう(?:ございます)?',
  '고마워|감사합니다',
  '谢谢',
].join('|')
const thatWouldBeNicePhrases =
  "that(?:[’']d| would) be (?:great|lovely|nice|perfect)|sería genial|seria ótimo|ce serait (?:super|génial)|(?:das )?wäre? (?:toll|super|schön|cool|nett|klasse)"

/** Only matches if the text says nothing else, because a yes may spend credits. */
export const yes = onlyWords(
  [
    // Only after a plain yes: "thanks 👍" and "vale, gracias" end the topic.
    `(?:${thanksWords})(?<=(?<!\\p{L})(?:yes|yeah|yep|sure|sí|sim|oui|ja|iya|boleh|nak|oo|opo|có|vâng|đồng ý|はい|うん|네|예|응|是的|好的?|ใช่|be (?:great|lovely|nice|perfect))(?!\\p{sc=Latin}).{1,40})`,
    '(?:why not|por qué no|por que não|pourquoi pas|warum nicht)[\\s?]*',
    "yes|yeah|yep|yup|sure|ok(?:ay|ey?)?|please|begin|do(?: it| that)?|go (?:ahead|for it)|of course|absolutely|definitely|sounds (?:good|great)|(?:good|great) idea|let[’']?s do it|make (?:it|them)",
    's[ií]+|(?<=s[ií] )(?:b[uú]sca|aver[ií]gua)(?:l[oa])?|claro(?: que (?:sí|sim?))?|(?<!ya )(?:vale|va|empieza|bueno(?! ya))|dale|de una|adelante|hazl[oa]s?|por supuesto|buena idea',
    'si+m|aham|uhum|pode(?: (?:ser|começar|fazer|procurar|mandar))?|quero|(?:procura|busca) (?:aí|pra (?:mim|gente))|faz(?: pra (?:mim|gente))?|bora(?! bora)|manda(?: (?:ver|bala))?|beleza|blz|com certeza|boa ideia',
    "oui|ouais|(?<=(?:oui|ouais) )cherche|carrément|volontiers|je veux bien|vas[- ]y|allez[- ]y|(?:allez )?go|commence|d[’']accord|bien sûr(?: que oui)?|avec plaisir|bonne idée",
    'ja(?<!ja\\P{L}+ja)|jo|jup|jep|(?:sehr |total )?gerne?|(?:na )?klar|natürlich|unbedingt|auf jeden(?: fall)?|bitte|mach(?: (?:das|mal|nur|sie))?|(?:schau|guck|sieh)(?: (?:gerne|bitte|mal))* nach|fang an|leg los|los|gute idee',
    'ya(?:(?<=^\\P{L}*ya)\\P{L}+(?:makasih|terima kasih))?|iya+|(?<=(?:ya|boleh|mau) )cari(?:in|kan)|yoi|siap|oke{2,}|mau(?: (?:banget|bgt))?|gas(?:s+|kan|keun)|mulai?|lanjut(?:in)?|tentu(?: s?aja)?|baik(?:lah)?|buat(?:kan|lah|in)?|bikinin',
    "(?:saya )?nak|mahu|sila(?:h?kan)?|teruskan|jom|mestilah|ye|ha[’' ]?ah|ok[ae]y+|(?<=(?:ya|ye|boleh) )cari(?:kan)?|cari(?:kan)? lah?|boleh(?: (?:je|s?aja|jugak?|banget|bgt))?",
    // "Oo nga" just agrees with somebody.
    'oo(?! nga)|opo|(?:si|c)?ge(?: (?:na|lang))?|go(?: na)?|game na|gusto ko|(?:simulan|gawin|gawan)(?: mo)?(?: na)?|(?:hanapin|(?:i-?)?search) mo|s(?:iy|y)empre',
    // "Muốn đi" means that they want to go there.
    '(?:có|(?:cũng )?được|đc|muốn)(?! đi)|vâng|dạ|ừa?|ok(?:ie?|ê|ela)|làm|(?:tìm|viết|tạo) (?:thử|gi(?:úp|ùm) mình|đi|luôn|nhé|nha)|bắt đầu|đồng ý|tất nhiên',
    // "ทำได้ดี" is praise, and "ดีครับ" may be a greeting.
    'ใช่|(?:ก็)?ได้(?!ดี)|เอา(?:มาเลย)?|เริ่ม|ดี(?:เหมือนกัน|(?!จ้า|คร?ับ|ค่[ะา]))|ตกลง|โอเค|แน่นอน|ทำ(?:มา|ให้)?(?:เลย|หน่อย|สิ|ดิ)|จัด(?:ไป|มา|เลย)|ลอง(?:ค้น)?(?:หา)?ดู|อยากได้|อื้[มอ]|อือ|(?<!\\p{sc=Thai})(?:ครับ|ค่ะ)',
    // "作ってます" says that they are making it themselves, and "いいよね" is praise.
    'はー?い|うん|ええ|ぜひ|是非|もちろん|(?:それで)?(?:お願い|おねがい)し?|頼[むみ]|(?:作って|始めて|やって)(?!ま|です)|オッケー|おっけー|おけ|よろしく|いい(?!ま|(?:です)?よね|です(?![ねよ]))',
    // "좋아해요" says that they like the thing itself.
    '네|(?<=[네예응] )(?:검색해|(?:찾|알)아 ?봐?)|넵|넹|예|응|웅|ㅇㅇ+|ㅇㅋ|ㄱㄱ|그래|좋아(?!해)|좋[지죠]|좋습니다|좋은 생각이에|물론(?:이죠)?|당연하지|만들어|써 ?줘|해 ?(?:줘|주세요)|시작|부탁(?:합니다)?|그렇게 해|오케이|오키|콜',
    '好|可以|行|需?要|[是对](?!吧)|嗯|当然|开始|来吧|[做写]吧|安排|没问题',
    '👍|👌',
    thatWouldBeNicePhrases,
  ],
  politeWords,
)

/** Without a mention of the assistant, "that would be nice" may be about a friend's idea. */
export const thatWouldBeNice = onlyWords([thatWouldBeNicePhrases], [thanksWords])

export const no = onlyWords(
  [
    'no|nope|nah|never|no need|not now',
    '(?:ahora|mejor) no|(?<=no )(?:importa|hace falta)|d[eé]jalo(?: as[ií])?|olv[ií]dalo',
    'nn|não(?: (?:precisa|quero))?|(?:precisa|quero|agora) não|nem precisa|deixa(?: pra lá| quieto)?',
    "non|nan|pas (?:la peine|besoin|maintenant)|ça ira|c[’']est bon|laisse tomber",
    'nein|nee?|nö|(?:jetzt|lieber|gerade) nicht|lass (?:mal|gut sein)|muss nicht(?: sein)?|nicht nötig|passt schon',
    '(?:tidak|n?gg?ak?|tak|x(?= ?\\p{L})) ?(?:usah|perlu|jadi|mau|dulu|nak|mahu|payah|apa|pe|papa)?(?:lah)?|jangan|(?:nanti|ntar|lain kali) s?aja',
    '(?:hindi|di|(?:hu)?wag)(?: (?:na|muna|lang))*|ayaw(?: ko)?|ayoko',
    '(?:không|ko|k(?= [cs]))(?: (?:cần|sao))?(?: (?:đâu|nữa))?|khỏi|thôi',
    'ไม่(?:เป็นไร|ต้อง(?:การ)?|เอา|ล่?ะ|อ่?ะ)?(?:หรอก|แล้ว|ดีกว่า)?|ยังก่อน|ไว้ก่อน|ช่างมัน',
    'いいえ|ううん|(?:いや|今は)[、\\s]*いい|いや|いらない|結構|大丈夫|やめとく|また今度',
    '아니(?:야|에요|예요)?|아뇨|ㄴㄴ+|노노|괜찮(?:아|습니다)|됐(?:어|습니다)|안 해도 돼|필요 ?없어|싫어|나중에|다음에',
    '(?:好的?，?)?先?不(?:需要|[用要了行]*)(?:[做画写查搜]了)?|算了|没必要|下次(?:再说)?',
    '👎',
  ],
  [...politeWords, thanksWords],
)
