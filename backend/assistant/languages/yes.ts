const surely =
  'yes|yeah|yep|yup|sure|do it|do that|go ahead|go for it|of course|absolutely|definitely|sí|claro|por supuesto|hazlo|búscalo|oui|volontiers|vas-y|bien sûr|avec plaisir|ja|jo|gerne?|(?:na )?klar|mach (?:das|mal)|sim|com certeza|ya|iya|tentu(?: s?aja)?|oo|opo|sige|có|vâng|ừ|tất nhiên|はい|うん|ぜひ|もちろん|네|예|응|물론|是的|当然|好的|嗯|ใช่|แน่นอน'
/** These begin much else: "great, I will bring the wine". */
const maybe =
  "certainly|natürlich|absolument|certainement|siyempre|dĩ nhiên|please|do|then|ok(?:ay|ey?)?|al(?:l )?right|sounds (?:good|great)|great|why not|let[’']?s do it|(?:great|good) idea|that would be (?:great|nice)|i[’']d love that|si|por favor|vale|dale|adelante|buena idea|d[’']accord|allez-y|bonne idée|pourquoi pas|bitte|gute idee|los|pode(?: ser)?|quero|boa ideia|boleh|mau|tolong|lanjut|sila|ide(?:a)? bagus|magandang ideya|được|làm|ý hay"
const besides = "zorvi|now|so|que|gut|nhé|đi|đó|po|dong|s[’']il te plaît"
const thanks =
  'thanks?|thank you|danke|gracias|obrigad[oa]|merci|salamat|makasih|terima kasih|cảm ơn|ありがとう(?:ございます)?|고마워요?|감사합니다|谢谢|ขอบคุณ'

const only = (first: string, others: string) => `(?:${first})(?:\\P{L}+(?:${others}))*\\P{L}*$`
const marks = '[^\\p{L}\\p{M}]*'
/** In languages that leave no space between words. Could they be read in two ways, many would take for ever. */
const unspaced =
  'はい|うん|ぜひ|もちろん(?:です(?![ねよ]))?|オッケー|お願い|いい|です[ねよ]|します|作って|ください|ね|よ|네|예|응|물론(?:이죠|이지)?|오케이|그래|좋아|좋습니다|좋은|생각|이에|부탁|만들어|해|줘|주세|드려|합니다|요|好|可以|行|要|是|的|当然|主意|做|开始|嗯|啊|吧|请|ได้|ใช่|แน่นอน|เอา|โอเค|ตกลง|ดี|เลย|ครับ|ค่ะ|นะ'

/** "Great, thanks" is none. */
export const onlyYes = new RegExp(
  `^(?:${only(surely, `${surely}|${maybe}|${besides}|${thanks}`)}|${only(maybe, `${surely}|${maybe}|${besides}`)}|👍|👌|${marks}(?:(?:${unspaced})${marks})+$)`,
  'isu',
)

/** These turn something down, also behind a yes: "yes, but later". */
const refusals = [
  "no+(?: need(?: for (?:it|that))?)?(?! (?:problem|rush))|nope|nah+|no way|never(?: ?mind)?|forget (?:about )?it|stop|cancel|do(?:n[’']?t| not)|not(?: (?:now|yet|today|really|at all))?|(?:maybe )?later|yourself",
  '(?:ahora|mejor) no|nunca|jamás|para nada|ni hablar|de ninguna manera|luego|más tarde|(?:agora |melhor )?n[ãa]o(?: agora)?|nem pensar|de jeito nenhum|depois|mais tarde',
  'non|jamais|(?:surtout )?pas(?: (?:maintenant|question|du tout|encore))?|plus tard|nein|(?:ach )?nee?|nö|nie(?:mals)?|(?:bloß|gar|lieber|noch) nichts?|nicht(?: jetzt)?|auf (?:gar )?keinen fall|(?:vielleicht )?später',
  '(?:tidak|n?gg?ak|enggak|tak)(?: (?:usah|perlu|jadi|payah|nak|mau))?|jangan|nanti(?: s?aja)?|hindi|(?:hu)?wag(?: na| muna| lang)*|ayoko|mamaya(?: na)?|không(?: cần)?(?: đâu)?|(?:thôi )?khỏi|để sau',
  '(?:もちろん|絶対に?)?(?:いいえ|いや(?:だ|です|\\P{L}*いい)?|嫌(?:だ|です)?|だめ|ダメ|違う|[い要]ら(?:ない|ん)(?:です)?|[い要]りません)|ううん|いいです|結構です|大丈夫(?:です)?|やめ[てと](?:おく|おきます|く)|また今度|(?:また)?(?:あと|後)で',
  '(?:절대 ?|물론 ?)?(?:아니(?:요|야|죠|에요)?|안 ?[해돼]요?|싫어요?)|(?:됐|괜찮아|필요 ?없)어?요?|나중에요?|(?:当然|绝对|才|还是)?不[用要必行是]*了?|没必要|算了吧?|以后再说|(?:แน่นอนว่า)?ไม่(?:ต้อง|เอา|เป็นไร)?|(?:ยัง|ไว้)ก่อน',
].join('|')
const but = 'que|but|pero|mais|mas|aber|tapi|nhưng|là'

/** Also one that begins like a yes: "claro que no". */
export const onlyNo = new RegExp(
  `^\\P{L}*(?:(?:${surely}|${maybe}|${but})\\P{L}+){0,3}(?:${refusals})(?:\\P{L}+(?:${refusals}|${thanks}|${besides}|please)){0,3}[^\\p{L}\\p{M}]*$`,
  'isu',
)

/** More may follow, "absolutely not another one", but a comma ends it: "sure, not too long" is a yes. */
export const no = new RegExp(
  `^\\P{L}*(?:${surely})\\s+(?:(?:que|là|i|we)\\s+)?(?:${refusals})(?![\\p{L}\\p{M}])|${onlyNo.source}`,
  'isu',
)

/** "Yes, about volcanoes" */
export const yesAndMore = new RegExp(`^(?:${surely})\\s*[,，、]\\s*(?=\\p{L})`, 'iu')

/** Said to the assistant: more may follow, "yes, and with prices", but not "yes, he was mad". */
export const yes = new RegExp(
  `^(?!${no.source})(?!.*\\s(?:was|were|did|had|knew)(?!\\p{L}))(?:${surely})(?!\\p{L})|${onlyYes.source}`,
  'isu',
)
