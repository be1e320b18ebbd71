const surely =
  'yes|yeah|yep|yup|sure|do it|do that|go ahead|go for it|of course|absolutely|definitely|sí|claro|por supuesto|hazlo|búscalo|oui|volontiers|vas-y|bien sûr|avec plaisir|ja|jo|gerne?|(?:na )?klar|mach (?:das|mal)|sim|com certeza|ya|iya|tentu|oo|opo|sige|có|vâng|ừ|tất nhiên|はい|うん|ぜひ|もちろん|네|예|응|물론|是的|当然|好的|嗯|ใช่|แน่นอน'
/** These begin much else: "great, I will bring the wine". */
const maybe =
  "please|do|then|ok(?:ay|ey?)?|al(?:l )?right|sounds (?:good|great)|great|why not|let[’']?s do it|(?:great|good) idea|that would be (?:great|nice)|i[’']d love that|si|por favor|vale|dale|adelante|buena idea|d[’']accord|allez-y|bonne idée|pourquoi pas|bitte|gute idee|los|pode(?: ser)?|quero|boa ideia|boleh|mau|tolong|lanjut|sila|ide(?:a)? bagus|magandang ideya|được|làm|ý hay"
const besides = "zorvi|now|so|que|gut|nhé|đi|đó|po|dong|s[’']il te plaît"
const thanks = 'thanks?|thank you|danke|gracias|obrigad[oa]|merci|salamat|makasih|terima kasih'

const only = (first: string, others: string) => `(?:${first})(?:\\P{L}+(?:${others}))*\\P{L}*$`
/** In languages that leave no space between words. */
const unspaced =
  '(?:はい|うん|ぜひ|もちろん|オッケー|お願い|いい|です[ねよ]|します|作って|ください|ね|よ|네|예|응|물론|오케이|그래|좋아|좋습니다|좋은|생각|이에|부탁|만들어|해|줘|주세|드려|합니다|요|好|可以|行|要|是|的|当然|主意|做|开始|嗯|啊|吧|请|ได้|ใช่|เอา|โอเค|ตกลง|ดี|เลย|ครับ|ค่ะ|นะ|[^\\p{L}\\p{M}])+$'

/** "Great, thanks" is none. */
export const onlyYes = new RegExp(
  `^(?:${only(surely, `${surely}|${maybe}|${besides}|${thanks}`)}|${only(maybe, `${surely}|${maybe}|${besides}`)}|👍|👌|(?=.*\\p{L})${unspaced})`,
  'isu',
)

/** Said to the assistant: more may follow, "yes, and with prices". */
export const yes = new RegExp(`^(?:${surely})(?!\\p{L})|${onlyYes.source}`, 'isu')
