import { detectLanguage, type Language, languages, translationsFor } from './translations'
import { no, type TextMatcher, yes } from './yesNo'

/**
 * Kinds of small talk, named after the answer: "can you hear me?" is `heard`, and "how are you?" is `well`. The answers
 * are in the language files.
 */
export type SmallTalkKind =
  | 'hello'
  | 'heard'
  | 'well'
  | 'able'
  | 'cost'
  | 'thanks'
  | 'bye'
  | 'fine'
  | 'joke'
  | 'unable'
  | 'sorry'
  | 'congrats'
  | 'crisis'

// One line for each language, in the order of `languages`; Indonesian and Malay share one. Whole messages and key words
// can also be added to the language files, under `smallTalk`.
const greetingWords = [
  'hi+|hey+|hello|hiya|yo|good (?:morning|evening|afternoon)',
  'hola+|quiubo|buen(?:os)? d[ií]as?|buenas(?: tardes|(?! (?:tardes|noches)))',
  'oi+e?|ol[áa]|bom dia|boa tarde',
  'salut|bonjour|bonsoir|coucou|slt|bjr|cc|wesh',
  'hallo+|hallöchen|moin(?: moin)?|servus|grüß (?:dich|gott)|guten (?:morgen|tag|abend)',
  'helo+|permisi|salam|assalamu.?alaikum|(?:selamat|met) (?:pagi|siang|sore|mal[ae]m|petang|tengah ?hari)|hall?o+(?: min)?|hai+(?: min)?',
  'magandang (?:umaga|tanghali|hapon|gabi)|g(?:oo|u)d (?:[ap]m|eve)|helloo+',
  'xin chào|chào(?: buổi (?:sáng|trưa|chiều|tối)|(?! buổi))(?: bạn)?|alo',
  '(?:สวัสดี|หวัดดี|อรุณสวัสดิ์|ฮัลโหล)(?:ครับ|คับ|ค่ะ|ค่า|จ้า+)?',
  'こんにちは|やあ|おはよう(?:ございます)?|こんばんは|お(?:疲|つか)れ(?:様|さま)?(?:です)?',
  '안[녕뇽](?:하세요)?|(?:ㅎㅇ)+|하이',
  '(?:[你您]好|大家好|嗨|嘿|(?:哈[喽啰])+|早安|早(?=[呀啊])|(?:你|还|有人)?在[吗么不]|(?:大家)?(?:早上|上午|中午|下午|晚上)好)[呀啊]?',
].join('|')
/** The people that a greeting can address. */
const addresseeWords = [
  'there|all|everybody|everyone|again|guys',
  'a tod[oa]s|chic[oa]s|amig[oa]s',
  'gente|pessoal|galera|grupo',
  'toi|tout le monde|à tous|les (?:amis|gens|gars|filles|copains)|la (?:team|compagnie)',
  'zusammen|leute|ihr lieben|an alle',
  'wr\\W*wb|geng|(?:semua(?:nya)?|ga[ei]s|kak|min|bang|bro|rek|zor(?:vi+)?)(?: zorvi)?',
  'po|mga \\p{L}+|sa (?:inyo(?:ng lahat)?|lahat)',
  'bạn|cả nhà|mọi người|nh[éa]',
  'ทุกคน',
  'みんな|みなさん',
  '(?:zorvi|조르비)야?|얘들아|다들|오랜만이(?:야|에요)|ㅎ+|ㅋ+',
  '大家好?|各位',
].join('|')

const wholeMessage = (...patterns: string[]) => new RegExp(`^(?:${patterns.join('|')})$`, 'iu')
/** "Haha, ok" */
const upToThreeOf = (...patterns: string[]) => wholeMessage(`(?:(?:${patterns.join('|')})(?: |$)){1,3}`)
const anywhereIn = (...patterns: string[]) => new RegExp(patterns.join('|'), 'iu')
const atEndOf = (...patterns: string[]) => new RegExp(`(?<!\\p{L})(?:${patterns.join('|')})$`, 'iu')

/** The first match is used. */
const smallTalkPatterns: [SmallTalkKind, TextMatcher][] = [
  // Suicidal thoughts, in all languages.
  [
    'crisis',
    anywhereIn(
      "\\b(?:want(?: to|na) die(?! (?:my|your|her|his|it)\\b)|kill myself|(?:do not|don[’']?t) want to (?:live(?! (?:in|with|at|near|here|there))|be alive)|end my life|quiero morir(?:me)?|matarme(?! de (?:la )?risa)|no quiero (?:vivir(?! (?:en|con|aquí|allá))|seguir viviendo)|quero morrer|quero me matar|não quero (?:mais )?viver(?! (?:em|com|aqui))|cansad[oa] de viver|(?:veux|envie de) mourir|will (?:nicht mehr leben|sterben)|mich umbringen|(?:aku|saya) (?:mau|nak|ingin) mati|pengen mati|bunuh diri|gusto ko nang? mamatay|magpakamatay|(?:suicid|suizid)\\p{L}*(?! squad))(?!\\p{L})|\\b(?:want(?: to|na) die|kill myself|quiero morir|quero morrer|quero me matar|(?:veux|envie de) mourir|will (?:nicht mehr leben|sterben)|mich umbringen|(?:aku|saya) (?:mau|nak|ingin) mati|pengen mati|bunuh diri|gusto ko na(?:ng)? mamatay|magpakamatay|(?:suicid|suizid)\\p{L}*)(?!\\p{L})",
      '(?<!(?:cười|nóng|lạnh|đói) )muốn chết|không muốn sống(?! (?:ở|với|chung|cùng))|tự tử|อยากตาย|ฆ่าตัวตาย|死にたい|自殺|죽고 ?싶|자살|想死(?![你他她])|自杀|不想活',
    ),
  ],
  [
    'heard',
    anywhereIn(
      '\\byou hear (?:me|us)(?: (?:now|well|ok(?:ay)?|all ?right))*$',
      '\\bme (?:oyes|escuch[aá]s)(?: bien)?$',
      '\\bme (?:ouve|escuta)(?: bem)?$',
      "\\bm[’']entend(?:s|ez)(?:[- ](?:tu|vous))?(?: bien)?$",
      '\\b(?:hörst du|hört ihr) mich(?: gut)?$|\\bdu mich (?:gut )?hören$',
      '\\b(?:bisa|boleh|kamu|awak) (?:men)?dengar (?:suara )?(?:aku|saya|suaraku)$',
      "\\bnaririnig (?:mo|n[’']?[yi]+o) ba ako$",
      'nghe (?:thấy |rõ )?(?:(?:mình|tôi|em|anh) )?(?:nói |rõ )?không$',
      'ได้ยิน(?:ฉัน|ผม|เรา)?(?:ไหม|มั้ย)',
      '聞こえ(?:て)?(?:る|い?ますか?)$',
      '들(?:려요?|리세요|리나요|리니)$',
      '听得?(?:到|见)(?:我|吗|我吗|我说话吗)$',
    ),
  ],
  [
    'well',
    wholeMessage(
      "how (?:are|r) (?:you|u)(?: (?:doing|today|up to))*|what (?:are|r) (?:you|u) (?:doing|up to)|how[’']?s it going|what[’']?s (?:up|new)|wh?assup",
      'c[oó]mo (?:est[aá][sn]?|vas?|van|and[aá]s?|te va|amaneci(?:ste|eron))|qu[eé] (?:tal|onda|hubo|hac[eé]s)|(?:muy )?bien y t[uú]',
      'como vai(?: você)?|como (?:você|vc|cê) (?:está|tá)|tudo (?:bem|bom|certo)(?: (?:aí|com (?:você|vc)))?',
      "(?:(?:comment )?ça va|comment (?:vas-tu|tu vas)|quoi de neuf)(?: aujourd[’']hui)?",
      "(?:(?:na|und) )?wie (?:geht|läuft)(?:[’']?s| es)(?: (?:bei|dir|euch|so|heute))*|was geht(?: ab)?",
      '(?:apa|pa|piye|gimana) k(?:h)?abar(?:nya|mu|e)?(?: (?:nih|kamu|rek|semua(?:nya)?|hari ini))*|(?:kamu )?udah (?:makan|tidur|mandi)(?: belum)?|(?:kamu )?(?:lagi|lg) (?:sibuk )?(?:ng)?apa(?:in)?(?: \\p{L}+)?',
      '(?:k[au])?musta(?: (?:ka|kayo|na|po|naman|guys|mga \\p{L}+))*',
      '(?:bạn )?(?:có )?kh(?:ỏe|oẻ) (?:không|ko)(?: bạn)?',
      '(?:สบายดี(?:ไหม|มั้ย|ป่ะ|ป่าว)|(?:วันนี้)?เป็น(?:ยัง)?ไง(?:บ้าง|มั่ง)|ทำ(?:อะ)?ไรอยู่|กินข้าว(?:รึ|หรือ)?ยัง)(?:อ่?ะ|จ๊ะ|คะ|ครับ)?',
      '(?:お)?元気(?:ですか)?',
      '(?:요즘 )?잘 지내(?:고 있어)?(?:요|세요)?',
      '你好吗|你?在?[干忙做](?:嘛|啥|什么)呢?|你?(?:最近|今天)(?:过得|心情)?(?:怎么样|咋样|好吗|还好吗|忙吗|忙不忙)[呀啊]?',
    ),
  ],
  [
    'able',
    wholeMessage(
      "(?:who|what) (?:are you|you are)|(?:what(?:[’']?s| is)|tell (?:me|us)) your name|(?:introduce|explain) yourself",
      "what(?:[’']?s| is) this app(?: for)?|what(?: (?:all|else))? (?:(?:can|do) (?:you|u)|you can) do(?: (?:for (?:me|us)(?: and .+)?|here|in (?:a|this|our) (?:group|chat)))*",
      '(?:what|how) (?:can|could) (?:you|u) help(?: (?:me|us))?(?: with)?|what can (?:i|we) ask(?: you)?|what are you (?:good )?for',
      "what (?:can|do) (?:i|we) do (?:here|with (?:this|you))|(?:i[’']?(?: a)?m )?new here(?: what (?:can|do) i do)?",
      'how (?:do|can) (?:i|we) use (?:this|it|you|this app)|where do (?:i|we) (?:start|begin)|(?:can you )?help(?: (?:me|us))?(?: please)?',
      'how do(?:es)? (?:you|this|it)(?: app)? work|who (?:made|built|created) (?:you|u)|are you (?:an? )?(?:\\w+ )?(?:bot|robot|human|person|ai|real)',
      '(?:(?:y )?t[uú] )?(?:qui[eé]n (?:eres|sos)|c[oó]mo te llamas|qu[eé] (?:m[aá]s )?(?:puedes|pod[eé]s|sab[eé]s) hacer(?: por (?:mí|nosotros))?)|(?:eres|sos) (?:una? )?(?:bot|robot|ia|human[oa]|persona|real)(?: de verdad| real)?|para qu[eé] sirves?(?: esto)?|(?:me )?ay[uú]da(?:me|s)?|(?:puedes )?ayudarme|hablas español',
      'quem é (?:você|vc|tu)|qual (?:é )?(?:o )?seu nome|(?:o que|oq) (?:mais )?(?:você|vc|cê|tu) (?:pode|sabe|consegue|faz)(?: fazer)?(?: (?:por mim|pra gente|aqui))?|(?:me )?ajuda(?:r)?|(?:pode )?me ajudar|(?:você )?fala português',
      "qui es[- ]tu|t[’']es qui|comment tu t[’']appelles|comment t[’']appelles[- ]tu|que (?:peux|sais)[- ]tu faire(?: pour (?:moi|nous))?",
      "(?:qu[’']est-ce que )?tu (?:peux|sais) faire(?: quoi)?(?: (?:pour (?:moi|nous)|exactement|d[’']autre|en fait))?|t(?:u |[’'])es (?:\\p{L}+ )*(?:robot|ia|humaine?)|(?:tu peux )?(?:m[’'])?aide[rz]?(?:[- ]moi)?|(?:tu )?parles(?:-tu)? français",
      'wer bist du(?: (?:denn|eigentlich|überhaupt))?|wie heißt du|(?:was|wo(?:bei|mit)|wie) (?:kannst|machst) du(?: (?:so|denn|eigentlich|alles|hier|für (?:mich|uns)|mir|uns|tun|helfen))*|wie funktioniert (?:das|du)(?: hier)?|(?:kannst du )?(?:mir |uns )?(?:helfen|hilfe)|hilf mir|sprichst du (?:auch )?deutsch',
      '(?:(?:kamu|kau|awak)(?: tuh)? )?(?:bisa|boleh|pandai) (?:(?:bantu|buat|bikin|tolong) )?(?:ng)?(?:apa(?:in)?|bantu(?:in)?(?: aku)?)(?: (?:s?aja|je))?(?: (?:sih|ya|nih?|kamu|n?gg?ak?))*|(?:gimana )?cara pak(?:ai|e)(?:nya)?(?: (?:gimana|kamu))?|apa (?:saja )?yang (?:bisa|boleh) (?:kamu|awak|anda) (?:lakukan|buat)|siapa (?:sih )?(?:nama ?)?(?:kamu|mu|awak|anda)(?: ini)?|tolong|bantuan|(?:(?:bisa|tolong) )?bantu(?:in)?(?: \\p{L}+){0,3}|kamu (?:(?:tuh|itu|ini|beneran) )?(?:siapa|apa(?:an)?|manusia|robot|bot|ai|chatgpt)(?: (?:sih|ya|(?:apa|atau) \\p{L}+))*',
      'ano(?:ng| ba(?:ng)?)? (?:ang |mga )*(?:kaya|pu?wede|magagawa) mo(?:ng gawin)?|sino ka(?: ba)?|(?:tao|(?:ro)?bot|ai) ka ba(?: or? .+)?|ano(?:ng)? (?:ang )?pangalan mo|tulong',
      '(?:bạn )?(?:có thể |biết )?(?:làm|giúp)(?: được)? (?:những )?gì(?: (?:cho mình|vậy|thế|v|z))*|bạn là ai(?: (?:vậy|thế|v|z|dợ))?|bạn tên (?:là )?gì|(?:app này )?(?:dùng|xài) sao(?: vậy)?|giúp(?: mình| tôi)?',
      '(?:(?:คุณ|เธอ|แอปนี้)?(?:ทำ|ช่วย)(?:อะ)?ไร(?:ให้)?(?:เรา)?(?:ได้|เป็น)(?:บ้าง|มั่ง)|(?:คุณ|เธอ)(?:(?:คือ|เป็น)ใคร|ชื่ออะไร))(?:อ่?ะ|คะ|ครับ|เนี่ย)?|ช่วยด้วย',
      '(?:(?:あなた|君)?(?:は|って))?何(?:が?でき|してくれ)(?:る|ます)(?:の|んですか|か)?|(?:(?:あなた|君)(?:は|って))?誰(?:なの|ですか)?|(?:お)?名前は(?:何(?:ですか)?)?|(?:てか|もしかして)?(?:ai|ロボット|人間)(?:なの|ですか)|助けて',
      '(?:(?:너는?|넌) )?(?:(?:뭐를?|뭘|무엇을?|어떤 [걸거]) ?(?:할|(?:해|도와) ?줄) (?:수 있|줄 [아알])(?:아|어|음|니|냐|는데|나)?요?|누구(?:야|세요)|(?:ai|로봇이?|봇이?|사람이?)(?:야|니|임|예요|에요))|이름이 (?:뭐야|뭐예요)|도와 ?줘(?:요)?',
      '你都?(?:能|会|可以)(?:帮我们?)?(?:做|干)?[些点]?(?:什么|啥|嘛)[呀啊呢]?|你是?谁[呀啊]?|(?:这个?|你)?怎么[用玩]你?[呀啊]?|你是(?:啥|什么|(?:真?人|机器人|ai|chatgpt)吗)|你叫(?:什么|啥)(?:名字)?|帮助|帮帮我',
    ),
  ],
  [
    'able',
    atEndOf(
      'tell (?:me|us) (?:.* )?about (?:you(?:rself|r .*)?|zorvi|this app)',
      '(?:cuénta|hábla)\\S+ .* (?:ti|zorvi)',
      '(?:fal[ae]|cont[ae]) .* (?:você|vc|zorvi)',
      'parlez?[- ].* (?:toi|vous|zorvi)',
      'erzähle? .* (?:dir|dich|zorvi)',
      'cerita\\S* .* (?:kamu|diri|dirimu|awak|zorvi)',
      'magkwento .* (?:iyo|zorvi)',
      'kể .*về (?:bạn|zorvi)(?: đi)?',
    ),
  ],
  [
    'able',
    anywhereIn(
      '^แนะนำตัว',
      '^(?:あなた|自分|zorvi)?(?:のこと|について).*教えて\\S*$|^自己紹介(?:して\\S*)?$',
      '^(?:너|자신|zorvi)에 대해.*(?:알려|말해|얘기해)|^자기 ?소개 ?(?:해|부탁)',
      '^(?!我).*介绍(?:一?下)?(?:你|自己|你自己|zorvi)吧?$',
    ),
  ],
  // At the start of a message, the name has already been removed.
  [
    'able',
    wholeMessage(
      "(?:(?:what|who)(?:[’']?s| is)|(?:qué|quién) es|(?:o que|quem) é(?: o)?|qui est|c[’']est quoi|w(?:as|er) ist|(?:apa|siapa)(?: itu)?|ano ang|sino si) zorvi",
      'là (?:gì|ai)',
      'คือ(?:อะไร|ใคร)',
      'って(?:何|なに|誰)(?:ですか)?',
      '[가는] (?:뭐|누구)\\S*',
      '是(?:什么|谁)',
    ),
  ],
  [
    'cost',
    anywhereIn(
      '(?<!\\p{L}|carbon )(?:credits|cr[eé]ditos|cr[eé]dits)(?!\\p{L})',
      '(?<!\\p{L})(?:(?<!kad |kartu )kredit(?:ku|nya (?:masih|sisa|tinggal|habis)| (?:saya|aku|kami|tuh|sisa|habis))|(?:baki|sisa|cek|berapa) kredit|kredit tinggal)(?!\\p{L})',
      'còn (?:(?:bao )?nhiêu|mấy) điểm',
      '(?<!บัตร|ให้)เครดิต(?!ภาพ)',
      'クレジット(?!カード)',
      '크레딧',
      '积分(?!榜)',
    ),
  ],
  [
    'cost',
    atEndOf(
      '(?:is (?:it|this|that|this app|everything|zorvi) (?:really |all )?free|costs? (?:anything|money))',
      "how much (?:is|are|do|does|will|would) (?:it|this|that|one|they|you)(?: cost)?|what (?:do|does|will) (?:it|this|that|they) cost|what(?:[’']?s| is) the price",
      '^(?:esto )?(?:es gratis|cuesta (?:plata|dinero|algo))|cu[aá]nto (?:cuesta|vale|sale)(?: est?o)?',
      '^(?:(?:isso|você|vc|esse app) )?é (?:de graça|grátis|gratuito|pago)(?: mesmo)?|quanto custa(?: isso)?',
      "^(?:(?:et )?les (?:images|vidéos|diapos) )?c[’']est (?:gratuit|payant|combien)|combien ça coûte|ça coûte combien(?: (?:une|les) (?:image|vidéo)s?)?",
      '(?:was|wie ?viel) kostet (?:das|es)|kostet (?:das|es) (?:et)?was|(?:ist (?:das|es)|bist du)(?: hier| alles| eigentlich)* (?:kostenlos|umsonst|gratis)|(?:muss|müssen) (?:ich|wir|man) (?:(?:dafür|hier|da|was|etwas) )*(?:be)?zahlen',
      'berapa (?:sih )?(?:harga|biaya)(?: paket)?nya|berapa harga|(?:free|percuma|berbayar|kena bayar|perlu bayar) (?:ke|tak)|(?:gratis|bayar) (?:n?gg?ak?|tidak|kah|kan|apa (?:gratis|bayar))(?: (?:sih|ya|nih))?|(?:ini|itu) (?:beneran )?(?:gratis|percuma)',
      '(?:libre|free) ba(?: i?to)?|magkano(?: ba)?(?: i?to)?',
      '(?:miễn phí|free|(?:mất|tốn) (?:phí|tiền)) (?:không|ko|k|hông|hả)(?: vậy)?|bao nhiêu tiền|giá bao nhiêu',
    ),
  ],
  [
    'cost',
    wholeMessage(
      '(?:(?:(?:ใช้|อันนี้|แอปนี้)?ฟรี|(?:ต้อง)?(?:เสีย|จ่าย|คิด)(?:เงิน|ตัง(?:ค์)?))(?:ไหม|มั้ย|ป่ะ|ปะ|ป่าว)|(?:ราคา)?เท่าไหร่)(?:อ่?ะ|คะ|ครับ|เนี่ย)?',
      '(?:これ|ここ|全部)?(?:って|は)?(?:無料|有料|タダ|いくら)(?:で使える)?(?:です|なの?|の|かかる|かかります)?か?',
      '(?:이거 |이건 |이 앱 )?(?:무료|공짜|유료|얼마)(?:야|임|예요|인가요|로 (?:써도 돼|쓸 수 있어)요?)',
      '.*免费的?[吗不]|(?:这个?)?(?:要)?多少钱|(?:.*[你这].{0,3})?(?:[要收花]+[钱费][吗不]|要不要钱)',
    ),
  ],
  [
    'hello',
    wholeMessage(
      `(?:${greetingWords})(?: ?(?:${addresseeWords}))*`,
      `(?:pagi|siang|sore|mal[ae]m)(?: (?:${addresseeWords}))+`,
      '(?:nice|good|great) to (?:meet|see) (?:you|u)(?: too)?|(?:(?:are|r) )?(?:you|u) (?:there|free|awake|online)|(?:is )?(?:any|some)(?:one|body) (?:there|here)',
    ),
  ],
  [
    'bye',
    upToThreeOf(
      '(?:good ?)?night(?: night)?|(?:good)?bye+|see (?:you|ya)(?: (?:later|soon|tomorrow))?',
      'adi[oó]s|cha[ou]|cu[ií]date|buenas noches|feliz noche|hasta (?:luego|mañana|pronto)|(?:nos vemos|(?:nos )?hablamos)(?: (?:luego|mañana))?|(?:ya )?me voy(?: a dormir)?',
      '(?:tchau|boa noite|vou dormir|até (?:logo|mais|amanhã)|falou)(?: (?:gente|pessoal|galera))?',
      "(?:(?:allez|bon) )?(?:au revoir|ciao|bye|bonne nuit|à plus|[àa] (?:demain|bientôt)|j[’']y vais|je (?:file|vous laisse)|bonne (?:soirée|journée)|bisous?)(?: (?:tout le monde|à tous|les \\p{L}+))?",
      "tschüssi?|tschüß|tschau|ciao|gn8|gute nacht(?: (?:zusammen|leute|ihr lieben|euch))?|schlaft? gut|mach[’']?s gut|bis (?:bald|morgen|später|nachher|gleich|dann)(?: dann)?|(?:ich )?(?:bin (?:dann )?(?:mal )?(?:weg|raus)|muss (?:jetzt )?los)",
      '(?<= )semua|(?:lah?|ya ?udah)(?= )|(?:(?:selamat|met) (?:tidur|bobo|mal[ae]m)|samp(?:ai|e) (?:jumpa|ketemu|nanti|besok)|jumpa (?:lagi|esok|nanti)|da+dah?|da{2,}h|nak tidur(?: dah)?|(?:\\S+ ){0,3}(?:tidur|bobo|pamit|cabut|off|pergi|pulang|balik|berangkat|kerja) dulu|(?:aku )?(?:tidur|bobo|duluan|pamit|cabut|gerak) (?:dulu|ya))(?: (?:ya|besok|lagi|semua(?:nya)?|gaes|guys))*',
      'paalam|sige bye(?: na)?|(?:(?:(?:ma)?tu)?tulog|una) na (?:a?ko|kami)|gnight|(?<= )(?:guys|po)',
      '(?:tạm biệt|(?:chúc (?:cả nhà |mọi người )?)?ngủ ngon|(?:(?:thôi|mình) )*(?:đi )?ngủ đây|mai (?:gặp|nói tiếp)|hẹn gặp lại)(?: nh[éa])?',
      '(?:(?:\\S+ )?(?:ราตรีสวัสดิ์|ฝันดี|(?:บ๊าย)?บาย)|(?:ไป(?:นอน|ทำงาน)?|นอน|กลับบ้าน)(?:ละ|ก่อน|แล้วนะ)|(?:ไว้|แล้ว|พรุ่งนี้)เจอกัน)(?:นะ|น้า|จ้า|ครับ|คับ|ค่ะ|ทุกคน)*',
      '(?:\\S+ )?おやすみ(?:なさい)?|(?:もう|そろそろ)?寝るね?|またね|バイバイ',
      '(?:다들 )?(?:잘 ?자요?|굿(?:밤|나잇)|내일 봐요?)|(?:나 |난 )?(?:이제 |먼저 )?(?:잘게|갈게|자러 (?:갈게|간다))요?|ㅂ[ㅂㅇ]|[바빠]이(?:[바빠]이)?|안녕히 (?:가|계|주무)세요',
      '(?:.{1,12} )?(?:大家)?(?:晚安|再见|拜拜)[啦咯]?(?:大家|各位)?|(?:那?我)?先?去?(?:[睡撤溜忙走]|睡觉|吃饭|洗澡|开会|[上下]班)[了啦]|困了|早点(?:睡|休息)[吧啦]?|(?:.{1,12} )?(?:明天|回头|下次)再?[见聊]|回聊',
    ),
  ],
  [
    'fine',
    upToThreeOf(
      'ok(?:ay)?|k+|yes|yeah|yep|sure|nothing|(?:ha)+h?|(?:he)+|lo+l|cool|nice|great|good|hm+|a+h+|o+h+|wow|al(?:l )?right|got it|i see|sorry',
      's[ií]|vale|va|dale|listo|nada|de acuerdo|(?:j[aei]){2,}j?|(?:qu[eé] )?(?:bueno|bien|risa|padre|ch[eé]vere)|buen[ií]simo|genial|perfecto',
      'sim|beleza|blz|boa|show|(?:rs)+|oxe|eita|nossa|massa|top|demais',
      "oui|rien|d[’']accord|top|mdr+|ptdr+|pas mal|ça marche|t[’']inquiète",
      'ja|nichts|nix|passt|alles (?:klar|gut)|genau|läuft|super|gut|geil|stimmt|verstehe|ach ?so|kein (?:problem|ding)',
      'i?ya+|baik|deh|dong|si+p+|siap|o+alah|(?:wk)+w?|(?:hi){2,}|maaf|sori|ok[ae]y+|lah?|best|lawak(?:nya)?|gila|oke+h?|ya ?udah|man(?:tap|tul)|keren|ngakak|anj(?:ir|ay)|lucu(?: (?:banget|bgt))?|kelakar|(?:kalo )?gitu|gpp|gapapa|santai|kok|aja|juga|kan|sih|nih|banget|bener|betul|paham|ngerti|(?:tadi )?salah \\p{L}+|(?:nanti|ntar) aku \\p{L}+|(?:wk){2,}w?(?: \\S+){1,2}',
      'oo|wala|(?:sige|cge)(?: na)?(?: nga)?|po|lang|lt|charot|gets|a[wy]',
      'có|thôi|được|vâng|dạ|ừ[am]?|ok(?:ie?|ê|ela)|(?:hay|đẹp|đỉnh|tuyệt|xịn)(?: (?:quá|vậy|ghê))?|rồi|nhé|nha|luôn|ạ|bạn',
      '(?:ใช่|ได้|โอเค|เค|5{3,}|อืม+|อ๋อ+|รับทราบ|เข้าใจ(?:แล้ว|ละ)|ขอโทษ(?:ที)?|ขำ(?:มาก)?)(?:เลย|นะ|จ้า|ครับ|คับ|ค่ะ| ?ๆ)*',
      '(?:はい|了解|わかった|ごめん|なんでもない)(?:しました|です|よ|ね)?|(?:うける|草|笑)+w*',
      '네|넵|응|(?:ㄹㅇ|ㅇㅈ|ㅇㅋ|ㅇㅇ|[ㅋㅎ])+|넹|오케이|(?:오키)+|알겠(?:어요?|습니다)|그렇구나|아하|헐|대박|미안(?:해요?)?',
      '(?:好[的吧滴嘞哒]?|嗯呢?|哦|哈|[太真]?(?:好笑|逗)了?|[太真很挺]好[了啊]?|不错|(?:可以|行|对)[的吧]?|没问题|没有|随便|都行|笑死(?:我了)?|没[事啥]|没什么|知道了|收到|明白了?|对不起|不好意思)+',
      // Only emoji or punctuation.
      '',
    ),
  ],
  ['fine', no],
  [
    'joke',
    anywhereIn(
      '^(?:tell|know|another|an?|do you know|got)\\b.*\\bjokes?\\b|^jokes?$|make (?:me|us) laugh',
      '\\bchiste',
      '\\bpiada',
      '\\bblague',
      '\\bwitz',
      '\\blelucon|\\b(?:buat|cerita|bagi|ada)(?: \\S+)? lawak|\\bjenaka|\\b(?:cerita|yang) lucu|\\btebak-?tebakan|\\bjokes?\\b.* (?:dong|n?gg?ak?)$|^bosan|^(?:(?:aku|lagi) )*(?:gabut|bos[ae]n)(?!\\p{L})',
      '\\b(?:mag)?patawa|\\bjoke (?:ka|naman)',
      'chuyện cười|kể chuyện vui|^chán(?!h)',
      'เรื่อง(?:ตลก|ขำ)|(?:เล่า|ปล่อย|ขอ)มุก',
      '冗談|ジョーク|(?:面白い|笑える)(?:こと|話)を?(?:言って|して|ない|ある)|笑わせて|ギャグ|だじゃれ|ダジャレ',
      '농담|개그 ?(?:해|하나)|(?:웃긴|재밌는|재미있는) (?:얘기|이야기|거 하나)',
      '笑话|段子|讲.{0,3}[好搞]笑的',
    ),
  ],
  [
    'unable',
    anywhereIn(
      '^(?:(?:can|could|will) you )?(?:please )?(?:remind \\w+|wake (?:me|us)|set (?:an?|the|my)\\b.*\\b(?:timer|alarm|reminder)|(?:call|phone|order|buy|book|reserve|pay|open|turn (?:on|off))\\b|(?:play|sing) (?:me |us )?(?:some|an?|the)\\b.*\\b(?:music|song)|send (?:an?|my|the) (?:e?mail|text|sms))',
      '\\b(?:(?:recu[eé]rda|record[aá])(?:me|nos)|reserva)\\b|^(?:pide|pon(?:me|nos))(?!\\p{L})',
      // "Bora pra praia?" invites the assistant to the beach.
      '\\b(?:me lembr[ae]|lembre-me)\\b|^bora (?:pr[ao]|sair|comer|tomar)\\b',
      "\\b(?:(?:rappelle|réveille)[- ](?:moi|nous)|(?:me|nous) (?:rappeler|réveiller)|réserve)\\b|^commande(?!\\p{L})|^tu viens(?! d(?:e |u |[’']))",
      '\\b(?:erinner[e]? (?:mich|uns)|weck[e]? (?:mich|uns)|kannst du (?:mich|uns) .*(?:wecken|erinnern)|stell[e]? .*(?:wecker|timer)|bestell[e]?|buch[e]? (?:mir|uns)|ruf[e]?)\\b',
      '\\b(?:ingat(?:kan|in)|ingetin|bangun(?:kan|in) (?:aku|saya|kami)|pesankan|pinjem|(?:kerja|anter|pes[ae]n|puter|telpon|beli|transfer|traktir)in|tempah(?:kan)?|terjemah(?:kan|in))\\b|\\b(?:ngopi|nongkrong|makan|nonton|jalan|ketemuan|ke)(?: \\p{L}+)? yuk\\b|\\bikut (?:n?gg?ak?|tak)$|\\bjom \\p{L}{4}',
      '\\b(?:ipaalala|paalala mo|paalalahanan|(?:pa|i)-?remind|gisingin|pa-?order)\\b',
      '^(?:nhắc|đặt|gọi)(?!\\p{L})|gọi mình dậy',
      'เตือน(?:ฉัน|ผม|เรา|ด้วย)|ช่วย(?:จอง|สั่ง)|(?:ปลุก|เตือน|จอง|สั่ง|โทร(?![ศท])|เปิดเพลง).*(?:หน่อย|ด้วย|ให้ที)',
      'リマインド|アラーム|起こして(?:ください|ね)?$|思い出させて|予約して|注文して',
      '알람|(?:알려|깨워|시켜|틀어) ?줘|예약해|주문해|(?:[갈올볼]|먹을|마실)래요?$|러 가자$',
      '提醒|订(?:一|个|餐|机?票|酒店)|[订点叫]个?外卖|[打叫]个?车|闹钟|[放唱]一?首|叫我起床|[点买]一?杯',
    ),
  ],
]

const badNewsPattern = anywhereIn(
  "\\b(?:died|passed away|funeral|broke up|lost my (?:job|mum|mom|dad|dog|cat)|heartbroken|(?:i[’']?m|i am|so|feel) (?:\\w+ )?(?:sad|sick|lonely)|crying|hurts)(?!\\p{L})",
  '\\b(?:muri[oó]|falleci[oó]|triste|enferm[oaé]|duele|(?:estres|cans)ad[oa]|reprob[eé]|no (?:pas|aprob)[eé] el examen|me qued[eé] sin trabajo|me (?:fue|siento) (?:\\p{L}+ )?mal|me (?:echaron del|despidieron)|termin[eé] con mi novi[oa]|d[ií]a (?:horrible|terrible|p[eé]simo))(?!\\p{L})',
  '\\b(?:morreu|faleceu|doente|dói|doendo|passando mal|(?:com|uma) (?:febre|cólica|dor de \\p{L}+)|perdi (?:meu|o) emprego|terminei com (?:meu|minha)|terminou comigo|fui demitid[oa]|(?:chatead|arrasad|gripad)[oa]|briguei com|dia (?:péssimo|horrível)|tá (?:no hospital|internad[oa]))(?!\\p{L})',
  "\\b(?:malade|(?:est|sont) (?:mort|décédé)e?s?|j[’']ai (?:(?:trop|super|hyper|très) )?mal (?:à|au|aux|partout)|en ai marre|suis (?:(?:trop|super|hyper|très) )?(?:crevé|épuisé|fatigué|stressé|déprimé)e?|me sens (?:trop |très )?seule?|(?:est|suis) (?:à l[’']hôpital|aux urgences)|j[’']ai raté m(?:on|es) (?:permis|bac|exams?)|(?:sale|mauvaise) journée|j[’']ai (?:la grippe|de la fièvre)|m[’']a (?:quitté|largué)e?|(?:sens|vais|va) pas (?:très |trop )?bien)(?!\\p{L})",
  "\\b(?:(?:ge|ver)storben|traurig|(?<!das ist (?:\\p{L}+ )?)krank|einsam|tut (?:\\p{L}+ )?weh|fieber|erkältet|liebeskummer|durchgefallen|verkackt|schei(?:ß|ss)tag|schluss gemacht|(?:uns|von mir) getrennt|mir (?:ist (?:so |total )?(?:schlecht|übel)|geht(?:[’']?s| es) (?:(?!nicht)\\p{L}+ ){0,2}(?:nicht (?:so )?gut|schlecht|mies)))(?!\\p{L})|schmerzen(?!\\p{L})",
  '\\b(?:capek|stres|stress (?:la|gila|sangat|dengan)|mumet|meriang|lelah|penat(?:nya)?|letih(?:nya)?|kesel|kecewa|nangis|(?:aku|saya) gagal|(?:diomel|dimarah)in|meninggal|sedih(?:nya)?|(?<!rumah )sakit|masuk (?:hospital|rumah sakit|rs)|(?:saya|aku|lagi|kayaknya) (?:tengah )?(?:demam|flu)|(?:tak|tidak|kurang) sihat|tak sedap badan|kemalangan|kecelakaan|pusing|pening(?! nak)|mual|galau|patah hati|enak badan|putus (?:cinta|tunang|dengan)|(?:kucing|anjing)(?:ku| (?:aku|saya)) mati|(?:baru|habis|abis) putus|diputusin|dipecat)(?!\\p{L})',
  '\\b(?:namatay|pumanaw|(?:ma|ang )lungkot|masakit|(?:ni)?lalagnat|lagnat|sinisipon|na-?ospital|na-?aksidente|(?:nag[- ]?break|break na) (?:na )?(?:kami|sila)|bagsak a?ko|pagod(?! ka)|wala na si (?:lol[oa]|mama|papa)|masama (?:ang )?pakiramdam)(?!\\p{L})',
  'qua đời|(?:mới|vừa) mất$|buồn(?! (?:cười|ngủ))|bị (?:ốm|đau|bệnh|sốt|cảm)|(?:đau|nhức) (?:đầu|bụng|răng|họng)|(?:nằm|nhập) viện|chia tay|thất tình|mệt(?! không)',
  'เศร้า|ป่วย|เสียชีวิต|ไม่สบาย|ปวด(?:หัว|ท้อง|ฟัน|หลัง)|เป็นไข้|เจ็บคอ|วันนี้แย่|อกหัก|บอกเลิก|เลิกกับแฟน|ร้องไห้|เหงา|(?:เหนื่อย|เครียด)(?:มาก|จัง|อ่?ะ)|ทะเลาะกับแฟน|โดน(?:ด่า|ดุ|เท)|(?:พ่อ|แม่|ปู่|ย่า|ตา|ยาย|แมว|หมา)(?:เรา|ฉัน|ผม|หนู)?(?:เสีย|ตาย)แล้ว',
  '亡くな|怒られた|疲れた|つかれた|入院|最悪|悲しい|つらい|辛い|病気|死んじゃった|しんどい|寂しい|風邪|熱が?(?:出|ある)|痛い|気持ち悪い|体調が?(?:悪|崩)|具合が?悪|落ち込|失恋|(?:彼氏|彼女)と別れ|(?:振|ふ|フ)られた',
  '돌아가셨|기 ?싫[어다]|슬퍼|슬프|아파(?!트)|무지개다리|우울|외로|속상|헤어졌|차였|몸살|감기 ?(?:걸|기운)|아프(?![리간])|힘들(?:어|었(?!겠)|다)|피곤(?:해|하다)|짜증|오늘.*최악|싸웠|혼났|두통(?!약)|(?<!언제 |왜 |어떻게 )죽었|(?:면접|시험|서류).*(?:떨어졌|망[했쳤])',
  '去世|难过|难受|伤心|生病|不舒服|头晕|拉肚子|心情不好|压力好?大|吵.{0,2}架|发烧|感冒|疼|痛(?!快)|失恋|分手|想哭|失眠|睡不着|委屈|好累|累死|过世|(?:爷爷|奶奶|外公|外婆|姥姥|姥爷|狗狗?|猫咪?)(?:昨天|今天|刚刚?)?走了|被(?:老板|领导|老师|我[爸妈])?骂了|被裁了|住院|挂科|没考[上过]|考砸|被甩|倒霉|emo了',
)

/** Good news about the user, and congratulations. */
const goodNewsPattern = anywhereIn(
  "\\b(?:congrat\\w*|happy (?:birthday|new year|easter)|merry christmas|it[’']?s my birthday)|^(?:i|we) (?:(?:just|finally) )?(?:won(?![’'])|graduated|passed(?: my|$)|got (?:the job|promoted|engaged|in$))\\b",
  '(?<!\\b(?:no|casi|ojal[aá]) )\\b(?:felicidades|(?:feliz|es mi) cumple(?:años)?|cumplo años|(?:pas[eé]|aprob[eé]) (?:el|mi) examen|me (?:recib[ií]|gradu[eé])|ganamos|consegu[ií] trabajo|me dieron el trabajo)(?!\\p{L})',
  '(?<!não )\\b(?:parabéns|feliz aniversário|passei n[oa] (?:prova|concurso|vestibular|faculdade|entrevista)|ganhamos|consegui (?:o|um) emprego|fui (?:aprovad|promovid)[oa])(?!\\p{L})|(?<!\\p{L}|não )é (?:o )?meu (?:aniversário|niver)(?!\\p{L})',
  "\\b(?:félicitations|(?:joyeux|bon) anniv(?:ersaire)?|c[’']est mon anniversaire|ai? (?:eu|réussi) (?:[ms]on|le) (?:bac|brevet|permis|examen)|on a gagné|j[’']ai (?:eu|décroché|trouvé) (?:le|un) (?:job|poste|boulot|cdi))(?!\\p{L})",
  '\\b(?:glückwunsch|alles gute zum|frohe(?: weihnachten| ostern|s neues)|(?:ich habe?|heute habe? ich) (?:heute )?geburtstag|wir haben gewonnen|(?:prüfung|klausur|führerschein|ich habe?) bestanden|den job (?:bekommen|gekriegt))(?!\\p{L})',
  '(?<!\\b(?:kapan|kalau|kalo|semoga|moga) )\\b(?:(?:selamat|met) (?:ulang tahun|ultah|hari (?:jadi|raya)|tahun baru|lebaran)|hbd|tahniah|birthday (?:aku|saya|mak)|hari ni birthday|dah lulus|ultahku|ulang tahunku|(?:aku|saya|kita|kami|akhirnya|alhamdulillah|timnas|\\p{L}+ku) (?:(?:baru|udah) )?(?:lahir|ulang tahun|ultah|lulus|lolos|(?:di|ke)terima|dap[ae]t (?:kerja|offer|beasiswa|bonus)|naik (?:gaji|pangkat)|menang|berhasil|kelar|selesai|wisuda|gajian))(?!\\p{L})',
  '(?<!\\bsa(?:na)? )\\b(?:congrats|happy b(?:irth)?day|b(?:irth)?day ko|(?:nakapasa|pumasa|na[- ]?promote|natanggap|[pn]analo) (?:ako|kami|tayo)|(?:pasado|hired|promoted) (?:na )?a?ko)(?!\\p{L})',
  '(?<!lời )chúc mừng|nay (?:là )?sinh nhật (?:mình|tớ|em)|(?:vừa|mới) (?:thi )?(?:đậu|đỗ)(?! xe)|mình (?:thi )?(?:đậu|đỗ) rồi|thắng rồi|trúng tuyển rồi',
  'ยินดีด้วย|สุขสันต์วันเกิด|วันนี้วันเกิด|สอบ(?:ผ่าน|ติด)แล้ว|ได้งานแล้ว|ชนะแล้ว',
  'おめでとう|今日は?(?:私の)?誕生日|(?:合格し(?:まし)?|受か(?:っ|りまし)|勝(?:っ|ちまし))た(?![いらか])|内定(?:もらった|出た)',
  '축하해|생일 축하|오늘 내 생일|(?<!불)합격했|붙었어|취업했|이겼어|이겼다',
  '恭喜|(?:生日|新年|圣诞|节)快乐|[今明]天是?我生日|我[今明]天生日|(?:考[上过].{0,5}|上岸|我们?赢|升职(?:加薪)?|涨工资)[了啦](?![吗没])|拿到(?: ?offer|驾照)',
)

const thanksPattern = anywhereIn(
  '\\b(?:thank(?:s| you)|thx|(?<!công )ty|tysm|perfect|great job|well done)\\b',
  '\\bgracias+\\b',
  'obrigad|\\bbrigad(?:ão|inh[oa])|\\b(?:valeu(?! a pena)|vlw|obg)\\b',
  '\\bmerci+\\b',
  '\\bdanke+(?:schön)?\\b|(?:vielen|tausend|lieben|besten) dank',
  '\\b(?:te?rima ?kasih|ma+kasi+h*|mksh|trims|tengkyu+|suwun|^(?:pinter|jago|keren|hebat|bagus|cakep) (?:banget|bgt)|(?:pinter|jago|keren|hebat)(?: \\p{L}+)? kamu|kamu (?:\\p{L}+ )?(?:pinter|jago|keren|hebat)|matur nuwun|tq)\\b',
  '\\b(?:salamat|galing mo)\\b',
  'c[ảá]m ơn|\\btks\\b',
  'ขอบ(?:คุณ|ใจ)|แต[๊้]งกิ้ว',
  'ありがと|感謝|助か(?:る|った)|天才|完璧',
  '고마[워웡]|고맙|감사|땡큐|ㄱㅅ|수고(?:했|하셨|많)',
  '谢[谢啦了]|多谢|感谢|辛苦了|^哇?[太真好](?:牛|强|棒|好看|漂亮|可爱|厉害)[了啊呀吧]*\\P{L}*$',
)

/** Longer messages say more than thanks. */
const maxThanksLength = 50

/** Strips punctuation, emoji with their variation selectors (U+FE0F), and the drawn-out ends of "またねー" and "มากกก". */
const stripPunctuation = (text: string) =>
  text
    .replace(/\ufe0f|(?<!ー)ー+(?!\p{L})/gu, ' ')
    .replace(/[^\p{L}\p{M}\p{N}’'-]+/gu, ' ')
    .replace(/(\p{sc=Thai})(?<!\1\1)\1+(?![\p{L}\p{M}])/gu, '$1')
    .trim()
/** Also removes accents, which many people leave out. */
const normalizeText = (text: string) =>
  stripPunctuation(text)
    .toLowerCase()
    .replaceAll("'", '’')
    .normalize('NFD')
    .replace(/(\p{sc=Latin})\p{M}+/gu, '$1')
    .normalize()

const listedMessages = languages.flatMap((language) =>
  Object.entries(translationsFor(language).smallTalk).flatMap(([kind, messages]) =>
    messages.map((message) => [message, kind as SmallTalkKind, language] as const),
  ),
)
/** Whole messages from all language files, normalized. */
const exactMessages = new Map(listedMessages.map(([message, kind]) => [normalizeText(message), kind]))

/** Messages with a `*`, which stands for other words: "*good night*". */
const wildcardMessages = listedMessages
  .filter(([message]) => message.includes('*'))
  .map(([message, kind, language]) => {
    const parts = message.split('*').map((part) => normalizeText(part))
    // Latin words have to be whole.
    const wholeWords = parts.map((part) =>
      part
        .replace(/^(?=\p{sc=Latin})/u, '(?<!\\p{sc=Latin})')
        .replace(/(?<=\p{sc=Latin})$/u, '(?!\\p{sc=Latin})'),
    )
    return [new RegExp(`^${wholeWords.join('.*')}$`, 'u'), kind, language] as const
  })

/** True if the text is English, no matter which language the app uses. */
const isEnglish = (text: string) =>
  languages.every((appLanguage) => detectLanguage(text, appLanguage) === 'en')

/** Kinds that are never questions: "which waterfalls are lovely" isn't praise. */
const neverQuestions: readonly SmallTalkKind[] = ['thanks', 'bye', 'fine', 'sorry', 'congrats']
/** Longer messages are about other things as well. */
const maxWildcardLength = 60

/** Returns undefined if the text isn't small talk. `isStrict` ignores the messages with wildcards. */
export function detectSmallTalk(text: string, isStrict = false): SmallTalkKind | undefined {
  const withoutPunctuation = stripPunctuation(text)
  // "What is Zorvi?" is about the assistant, but "Thanks, Zorvi" only addresses it.
  const withoutName = stripPunctuation(
    withoutPunctuation.replace(/(?<!\p{L})(?:zorvi|조르비)야?(?!\p{L})/giu, ' '),
  )
  const normalized = normalizeText(withoutName)
  const kind =
    exactMessages.get(normalized) ??
    smallTalkPatterns.find(
      ([, pattern]) => pattern.test(withoutName) || pattern.test(withoutPunctuation),
    )?.[0]
  if (kind) return kind
  if (text.length <= maxThanksLength && thanksPattern.test(text) && !isQuestion(text, 'en')) return 'thanks'
  if (!/[?？]/.test(text)) {
    // A yes, although the assistant hasn't asked anything.
    if (yes.test(text)) return 'fine'
    if (badNewsPattern.test(text)) return 'sorry'
    if (goodNewsPattern.test(text)) return 'congrats'
  }
  if (isStrict || text.length > maxWildcardLength) return undefined
  // "Is it legal?" isn't the Portuguese "legal!"
  const isForeign = (language: Language) => language !== 'en' && isEnglish(text)
  const wildcardKind = wildcardMessages.find(
    ([glob, , language]) => glob.test(normalized) && !isForeign(language),
  )?.[1]
  const isOtherQuestion =
    wildcardKind && neverQuestions.includes(wildcardKind) && isQuestion(text, detectLanguage(text))
  return isOtherQuestion ? undefined : wildcardKind
}

/** "Tell me who won" is a question. */
const tellMePhrases =
  '(?:(?:can|could|would|will) you )?(?:please )?(?:(?:tell|show) (?:me|us)|explain(?: to (?:me|us))?)(?= (?:who|what|how|why)\\b)'

const fillerWords = [
  'ok(?:ay)?|please|actually|h+m+|u+h+m*|o+h+|a+h+|zorvi(?! (?:is|was|has|will)\\b)',
  'oye|(?:bueno|va|órale)(?=,(?! porfa))',
  'boa noite(?=,)',
  'alles klar(?=,)',
  'eh|wah|w(?:eh|ah)|duh|btw',
  'u+y+',
  '(?:zorvi|조르비)야|조르비',
].join('|')
/** Keeps messages like "Ok nhé", which is a yes. */
const politeParticles = 'lah?|deh|dong|lang|nhé|nha|luôn|đi'

const openingPattern = new RegExp(
  `^(?:(?:${tellMePhrases}|${greetingWords}|${fillerWords})(?!\\p{L})[\\s,.!…，。！、]*)+(?=[\\p{L}\\p{N}¿])(?!(?:(?:${addresseeWords}|${politeParticles}|zorvi)(?!\\p{L})\\P{L}*)+$)`,
  'iu',
)

/** Removes the greeting from "Hey Zorvi, what can you do?", but keeps messages that only greet. */
export const stripOpeners = (text: string) => text.replace(openingPattern, '')

const questionPatterns: Partial<Record<Language, RegExp>> = {
  en: /^(?:who|what|which|when|where|why|how|is|are|was|were|do|does|did|can|could|would|should|will|has|have|any|recommend|suggest|translate|define|ideas?|(?:give|show) (?:me|us))\b|^(?:who|what|when|where|how)[’']?s\b/i,
  es: /^(?:(?:a |de |con |en )?(?:qui[eé]n(?:es)?|qué(?! (?:pereza|calor|frío|hambre|sueño|nervios|pena|rico|lind[oa]|buen[oa]?|bien|mal|chévere|padre)(?!\p{L}))|cuándo|d[oó]nde|cu[aá]l(?:es)?|cu[aá]nt[oa]s?)|q(?:ue)? (?:hora|es|significa)|por qu[eé]|cómo)(?!\p{L})/iu,
  pt: /^(?:(?:a |de |com |em |pra )?(?:quem|onde|qua(?:l|is)|quant[oa]s?|que horas|que dia é)|o que|oq|quando|cadê|por ?que|pq|como|será que|alguém sabe)(?!\p{L})/iu,
  fr: /^(?:qui|que|quand|où|pourquoi|comment|quel(?:le)?s?|combien|est-ce|(?:à|de|en|dans|avec) (?:qui|quoi|quel(?:le)?s?)|c[’']est (?:quoi|qui|quand|où)|il (?:est|fait) quel(?:le)?|(?:il )?y a combien|tu (?:sais|connais)|qu[’'])(?!\p{L})/iu,
  de: /^(?:(?:ab|bis|seit|mit|von|für|in|um) )?(?:we[rnm]|was|wann|wo(?:her|hin)?|warum|wieso|weshalb|wie|wieviele?|welche[mnrs]?)\b|^(?:ist|sind|hat|habt|kann|könnt|muss|soll|darf|gibt|[a-zäöüß]+st) (?:ich|du|er|sie|es|wir|ihr|man|das|jemand|der|die)\b/i,
  id: /^(?:(?:apa|siapa|bagaimana)(?:kah)?|apaan|kapan|(?:di ?)?mana|mengapa|kenapa|gimana|(?:jam )?berapa|ada yang|(?:ada )?rekomendasi|cara|(?:apa )?arti)\b|\bn?gg?ak? (?:ya|sih)[\s.]*$|\b(?:di ?mana|kapan|siapa|berapa|apa|kenapa|gimana)(?: (?:ya|sih|nih|dong))*[\s.]*$/i,
  ms: /^(?:apa(?:kah)?|siapa(?:kah)?|bila|(?:(?:di|kat|dekat) ?)?mana|mengapa|kenapa|nape|bagaimana|macam ?mana|camne|(?:pukul )?berapa|adakah|boleh(?:kah| tak| ke)|ada tak|cadangkan)\b|\b(?:siapa|sape|bila|berapa|mana|kenapa)(?: (?:ni|tu|eh|ya))?[\s.]*$|\S (?:ke|tak)[\s.]*$/i,
  fil: /^(?:ano(?:ng)?|sino(?:ng)?|alin|k(?:ai|e)lan|(?:na)?saan|asan|san|bakit|pa?ano|ilan(?:g)?|gaano|magkano)\b|\S ba(?:ng)?\b/i,
  vi: /^(?:tại sao|vì sao|sao(?! chép)|ai(?! cũng)|làm sao|làm thế nào|khi nào|bao giờ)(?!\p{L})|(?<!\p{L})(?:gì|ai|khi nào|bao giờ|mấy giờ|ở đâu|tại sao|làm sao|thế nào|(?:bao )?nhiêu|không|ko|hông|chưa|gi|khong)(?: (?:rồi|vậy|thế|ạ|nhỉ|giờ|đây))?[.\s]*$|(?<!\p{L})(?:bao nhiêu|mấy giờ|(?<!(?:hôm|bữa|lúc|khi) )nào) (?!cũng|đó)/iu,
  th: /ไหม(?!้)|มั้ย|ป่ะ|(?:ปะ|\Sป่าว)\s*$|(?:รึ|หรือ)(?:ยัง|เปล่า)|เหรอ|หรอ(?!ก)|อะไร|ไรดี|ใคร|เมื่อไห?ร่?|ไหน|ทำไม|ยังไง|อย่างไร|เท่าไห?ร่?|(?<!เ)กี่/,
  ja: /(?:か|の|とは)[。\s]*$|何|なに(?![かも])|誰|いつ|どこ|なぜ|どう|なんで(?!も)|どっち/,
  ko: /(?:까|나요|니)[.\s]*$|뭐|누구|언제|어디|왜|어떻게|얼마(?:야|예요|나)|어때/,
  zh: /[吗呢嘛么不没][。\s]*$|什么|啥|谁|哪|怎么|咋|多少|(?<!更)多[大高长远久]|(?<!好)几(?![分天乎])|有没有|是不是|能不能|会不会/,
}

/** Also recognizes questions without a question mark. */
export const isQuestion = (text: string, language: Language) =>
  /[?？]/.test(text) || questionPatterns[language]!.test(text.replace(/^[¿\s]+/, ''))
