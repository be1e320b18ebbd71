import type { Language } from './languages/speech'

export type ProductKind = 'research' | 'slides' | 'picture' | 'film'

/** What somebody wants to have made, or looked up. */
export interface Wish {
  kind: ProductKind | 'search'
  /** Empty when they don't say. */
  topic: string
}

interface Grammar {
  /** Verbs after which a thing may follow that is to be made. */
  making: string
  things: Record<ProductKind, string>
  /** Verbs that say all by themselves. */
  deeds: Partial<Record<Wish['kind'], string>>
  /** For whom it is, or how they ask, before they say what it is about. */
  persons: string
  /** What stands between a thing and what it is about. */
  links: string
}

/** Languages that put the deed before its object. */
const grammars: Partial<Record<Language, Grammar>> = {
  en: {
    making:
      'make|create|write|prepare|do|give|show|generate|design|build|shoot|film|record|put together|need|want|would like|get',
    things: {
      research: 'research|report',
      slides: 'slides?|slide ?show|slide deck|presentation|deck|powerpoint',
      film: 'video|film|movie|clip',
      picture: 'picture|image|drawing|painting|photo|poster|logo|illustration|portrait',
    },
    deeds: {
      research: 'research|investigate',
      picture: 'draw|paint|sketch|design',
      search: 'search|google|find|look up|look for|tell (?:me|us)(?: more| something)? about|explain',
    },
    persons: 'for me|for us|me|us|some|out',
    links: 'that shows?|showing|about|on|of|into|for|with',
  },
  es: {
    making:
      'haz|hazme|haznos|hacer|hacernos|hacerme|crea|créame|créanos|crear|prepara|preparar|prepáranos|escribe|escribir|necesito|necesitamos|quiero|queremos|dame|danos|muestra',
    things: {
      research: 'informe|reporte|investigación',
      slides: 'diapositivas|presentación',
      film: 'vídeo|video|película|corto',
      picture: 'imagen|dibujo|foto|pintura|cartel|logo',
    },
    deeds: {
      research: 'investiga|investigar',
      picture: 'dibuja|dibújame|dibújanos|dibujar|pinta|pintar',
      search: 'busca|buscar|búscanos|búscame',
    },
    persons: 'para mí|para nosotros|por favor',
    links: 'sobre|acerca de|de|del|para|con|en',
  },
  pt: {
    making:
      'faça|faz|fazer|crie|cria|criar|prepare|preparar|escreva|escrever|preciso de|precisamos de|quero|queremos|mostre',
    things: {
      research: 'relatório|pesquisa',
      slides: 'slides|apresentação',
      film: 'vídeo|filme|curta',
      picture: 'imagem|desenho|foto|pintura|cartaz|logo',
    },
    deeds: {
      research: 'pesquise|pesquisar|investigue',
      picture: 'desenhe|desenha|desenhar|pinte|pintar',
      search: 'busque|buscar|procure|procurar',
    },
    persons: 'para mim|para nós|pra gente|por favor',
    links: 'sobre|de|do|da|dos|das|para|com|em|por',
  },
  fr: {
    making:
      'fais|faites|faire|crée|créez|créer|prépare|préparez|préparer|écris|écrivez|écrire|il nous faut|j’ai besoin|je veux|je voudrais|on veut|montre|montrez',
    things: {
      research: 'rapport|recherches?|dossier',
      slides: 'diapos|diapositives|présentation|diaporama|exposé',
      film: 'vidéo|film|clip',
      picture: 'image|dessin|photo|peinture|affiche|logo',
    },
    deeds: {
      research: 'recherche|recherchez|renseigne-toi|renseignez-vous',
      picture: 'dessine|dessinez|dessiner|peins|peignez|peindre',
      search: 'cherche|cherchez|chercher|trouve|trouvez|trouver',
    },
    persons: 'pour moi|pour nous|moi|nous',
    links: "sur|à propos de|de|du|des|pour|avec|d’|d'",
  },
  de: {
    making:
      'mach|mache|machen|erstelle|erstellen|schreib|schreibe|schreiben|bereite|brauche|brauchen|möchte|möchten|hätte gern|gib|zeig|dreh',
    things: {
      research: 'bericht|recherche|report',
      slides: 'folien|präsentation|vortrag|slides',
      film: 'video|film|clip',
      picture: 'bild|zeichnung|foto|gemälde|plakat|logo',
    },
    deeds: {
      research: 'recherchiere|recherchieren|recherchier',
      picture: 'male|mal|malen|zeichne|zeichnen',
      search: 'such|suche|suchen|finde|finden',
    },
    persons: 'sie|für mich|für uns|mir|uns|bitte',
    links: 'über|zum thema|zu|von|vom|mit|für|nach',
  },
  id: {
    making: 'buat|buatkan|bikin|bikinin|tulis|siapkan|butuh|perlu|mau|minta',
    things: {
      research: 'laporan|riset',
      slides: 'slide|presentasi',
      film: 'video|film|klip',
      picture: 'gambar|lukisan|foto|poster|logo',
    },
    deeds: { research: 'teliti|riset', picture: 'gambarkan|gambar|lukis|lukiskan', search: 'cari|carikan' },
    persons: 'untuk kami|untukku|dong|tolong',
    links: 'tentang|soal|mengenai|dari|untuk|dengan',
  },
  ms: {
    making: 'buat|buatkan|tulis|sediakan|perlu|nak|mahu|minta',
    things: {
      research: 'laporan|kajian',
      slides: 'slaid|pembentangan',
      film: 'video|filem|klip',
      picture: 'gambar|lukisan|foto|poster|logo',
    },
    deeds: { research: 'kaji|selidik', picture: 'lukis|lukiskan', search: 'cari|carikan' },
    persons: 'untuk kami|untuk saya|tolong',
    links: 'tentang|mengenai|pasal|daripada|dari|untuk|dengan',
  },
  fil: {
    making: 'gumawa|gawa|gawan|gawin|igawa|sumulat|kailangan|gusto|pakigawa|ipakita',
    things: {
      research: 'report|ulat|research',
      slides: 'slides|presentation|presentasyon',
      film: 'video|pelikula',
      picture: 'larawan|drawing|litrato|picture|poster|logo',
    },
    deeds: {
      research: 'i-research|mag-research|saliksikin',
      picture: 'iguhit|gumuhit|i-drawing|mag-drawing|ipinta',
      search: 'hanapin|maghanap|hanap',
    },
    persons: 'kami|ako|natin|po',
    links: 'tungkol sa|tungkol kay|tungkol|ng mga|ng|para sa|na',
  },
  vi: {
    making: 'làm|tạo|viết|chuẩn bị|cần|muốn|cho',
    things: {
      research: 'báo cáo|nghiên cứu',
      slides: 'slide|bài thuyết trình|thuyết trình|bản trình bày',
      film: 'video|phim|clip',
      picture: 'bức tranh|tranh|hình|ảnh|bức ảnh|logo',
    },
    deeds: { research: 'nghiên cứu|tìm hiểu', picture: 'vẽ', search: 'tìm|tìm kiếm|tra' },
    persons: 'giúp mình|giúp tôi|giúp|cho mình|cho tôi',
    links: 'về|của|cho|với',
  },
}

/** Languages whose words stand together, or whose deed comes last. What is captured is the topic. */
const patterns: Partial<Record<Language, [Wish['kind'], RegExp][]>> = {
  ja: [
    ['slides', /^(.*?)(?:について|に関する|に関して)?の?(?:スライド|プレゼン|発表資料)/],
    ['film', /^(.*?)(?:について|が映った)?の?(?:動画|ビデオ|映像|ムービー)/],
    ['research', /^(.*?)(?:について|に関する|に関して|のこと)?[をの]?(?:調べて|リサーチ|調査|レポート)/],
    ['picture', /^(.*?)の?(?:絵|イラスト|画像|ポスター|ロゴ)/],
    ['picture', /^(.*?)を?描いて/],
    ['search', /^(.*?)を?(?:検索|探して)/],
  ],
  ko: [
    ['slides', /^(.*?)(?:에 대한|에 대해서?|에 관한|의)?\s*(?:슬라이드|발표 ?자료|프레젠테이션|피피티|ppt)/i],
    ['film', /^(.*?)(?:에 대한|의)?\s*(?:영상|비디오|동영상)/],
    ['research', /^(.*?)(?:에 대한|에 대해서?|에 관해|에 관한|을|를)?\s*(?:조사|리서치|보고서|연구)/],
    ['picture', /^(.*?)(?:의)?\s*(?:그림|이미지|포스터|로고)/],
    ['picture', /^(.*?)(?:을|를)?\s*그려/],
    ['search', /^(.*?)(?:을|를)?\s*(?:검색|찾아)/],
  ],
  zh: [
    ['slides', /^(?:关于|介绍)?(.*?)(?:主题)?的?(?:幻灯片|演示文稿|ppt)/i],
    ['film', /^(?:关于)?(.*?)的?(?:视频|短片|影片)/],
    ['research', /(?:研究|调研|调查)(?:一下|下)?(.+)/],
    ['research', /^(?:关于)?(.*?)的?报告/],
    ['picture', /画(?:一?[张幅个只条头匹座朵辆]|些|出)?(.+?)(?:的画)?$/],
    ['picture', /^(.*?)的?(?:图片|图画|照片|海报|插画|图)$/],
    ['search', /(?:搜索|搜|查找|查|找)(?:一下|下|找)?(.*)/],
  ],
  th: [
    ['slides', /(?:สไลด์|พรีเซนเทชัน|พรีเซนต์|งานนำเสนอ)(.*)/],
    ['film', /(?:วิดีโอ|คลิป|หนังสั้น)(.*)/],
    ['research', /(?:ค้นคว้า|วิจัย|รายงาน)(.*)/],
    ['picture', /(?:วาดรูป|วาดภาพ|วาด|ทำรูป|ทำภาพ|ขอรูป|ขอภาพ)(.*)/],
    ['search', /^(?:ช่วย)?(?:ค้นหา|หา)(.*)/],
  ],
}

/** What is said out of politeness before it. */
const politely: Partial<Record<Language, RegExp>> = {
  ja: /^(?:ねえ|すみません|お願い)[、,\s]*/,
  ko: /^(?:저기|혹시|우리)\s*/,
  zh: /^(?:请|麻烦|你?能不能|你?可以|你能|帮(?:我们|我|忙)?|给(?:我们|我)|我们?(?:想|需)要|[,，\s])*(?:制作|做|写|生成|来|准备)?(?:一?[个份张段部幅]|一些)?/,
}

const linksBefore: Partial<Record<Language, RegExp>> = {
  th: /^(?:เรื่อง|เกี่ยวกับ|ของ|ให้หน่อย|ให้|หน่อย|\s)+/,
}

const between = (words: string) => `(?<![\\p{L}\\d-])(?:${words})(?![\\p{L}\\d])`

interface Rule {
  kind: Wish['kind']
  words: RegExp
}

const rules = new Map(
  Object.entries(grammars).map(([language, { making, things, deeds, links }]): [string, Rule[]] => {
    const made = Object.entries(things).flatMap(([kind, thing]): Rule[] => [
      // "Could you make us a short film about …", and "film about …".
      {
        kind: kind as ProductKind,
        words: new RegExp(`^.{0,40}?${between(making)}.{0,28}?${between(thing)}(.*)$`, 'isu'),
      },
      {
        kind: kind as ProductKind,
        words: new RegExp(`^(?:\\S+ )?${between(thing)}(\\s+(?:${links})(?!\\p{L}).*|\\s*)$`, 'isu'),
      },
    ])
    const done = Object.entries(deeds).map(([kind, deed]) => ({
      kind: kind as Wish['kind'],
      words: new RegExp(`^.{0,40}?${between(deed)}(.*)$`, 'isu'),
    }))
    return [language, [...made, ...done]]
  }),
)

export function wishIn(text: string, language: Language): Wish | undefined {
  if (refusing.test(text)) return undefined
  const asked = text
    .trim()
    .replace(politely[language] ?? '', '')
    .replace(afterwards, '')
  const found = (rules.get(language) ?? rulesOf(language)).flatMap(({ kind, words }) => {
    const match = asked.match(words)
    return match ? [{ kind, topic: match[1] ?? '' }] : []
  })
  // Of "slides about films" the word that comes first tells what it is to be: it leaves the longest rest.
  const [first] = language in grammars ? found.toSorted((a, b) => b.topic.length - a.topic.length) : found
  if (!first || (language === 'en' && isOnlyTalk(first.kind, asked))) return undefined
  return { kind: first.kind, topic: occasionIn(asked) ?? tidy(first.topic, language, first.kind) }
}

/** What they answer who are asked what it is to be about: nothing when they only wish the same once more. */
export function topicIn(text: string, language: Language, kind: Wish['kind']): string {
  const wish = wishIn(text, language) ?? wishIn(text, 'en')
  return wish?.kind === kind && !wish.topic ? '' : text
}

/** "A birthday video for Chloe" is about more than Chloe. */
const occasionIn = (text: string) =>
  /\b(?:birthday|wedding|christmas|farewell|welcome|thank[- ]you|anniversary|party) (?:video|film|clip|picture|poster|slides|card)\b.*/is.exec(
    text,
  )?.[0]

const refusing =
  /^\P{L}*(?:(?:no|oh|please|bitte|nein|non)\P{L}+)*(?:(?:don[’']?t|do not|never|ne(?= .*\b(?:pas|rien)\b)|não|jangan|đừng|huwag)(?!\p{L})|not? need|不要|别(?![墅的人])|อย่า)/iu

export const stopping =
  /^(?:please )?(?:cancel|stop|abort|never ?mind|para|parar|detente|cancela|cancelar|arrête|annule|stopp?|abbrechen|pare|berhenti|hentikan|batal|itigil|dừng(?: lại)?|hủy|やめて|中止|キャンセル|止めて|그만|취소|멈춰|停|停止|取消|หยุด|ยกเลิก)(?: (?:it|that|the task|this|everything))?[.!]*$/iu

/** "Don't", or "stop", in place of what it is to be about: that would be made, and paid. */
export const isRefusal = (text: string): boolean => refusing.test(text) || stopping.test(text.trim())

/** What is said out of politeness, and for when, at the end. */
const afterwards =
  /(?:[\s,]+(?:please|thanks|(?:for|by|until) (?:\w+day|tomorrow|school|class|work|me|us)|por favor|s’il te plaît|stp|bitte|tolong|nhé))*[\s.?!…。？！]*$|(?:หน่อย|ครับ|ค่ะ|\s)+$/iu

/** "A good film for tonight" is to be found, not to be made; and some things just can't be found. */
const isOnlyTalk = (kind: Wish['kind'], text: string) =>
  (kind === 'film' && /\b(?:watch|tonight|recommend|suggest|seen|cinema|netflix)\b/i.test(text)) ||
  /^how (?:do|can|to|would)\b/i.test(text) ||
  (kind === 'search' && /\babout (?:you|yourself)\b|(?:n[’']t|not|never) (?:find|search|look)/i.test(text))

const rulesOf = (language: Language): Rule[] =>
  (patterns[language] ?? []).map(([kind, words]) => ({ kind, words }))

/** Without the small words before it and the politeness after it. */
function tidy(topic: string, language: Language, kind: Wish['kind']): string {
  const { links, persons, things } = grammars[language] ?? {}
  let text = topic.trim().replace(/^-/, '')
  if (links && things) {
    // "Draw a picture of a cat" is about the cat, and "for school, about volcanoes" about volcanoes.
    const thing = kind === 'search' ? undefined : things[kind]
    const about = `\\s+(?:${links})(?!\\p{L})`
    if (thing)
      text = text.replace(new RegExp(`^(?:\\S+\\s+){0,2}?${between(thing)}(?=${about})`, 'iu'), '').trim()
    if (language === 'en') text = text.replace(/^(?:for|to|with)\b.{1,40}?\b(?=(?:about|on)\b)/i, '')
    const before = `(?:(?:${persons})(?!\\p{L})\\s*)*(?:(?:${links})(?!\\p{L})\\s*)?`
    text = text.replace(new RegExp(`^${before}(?:[:,-]\\s*)?`, 'iu'), '')
  }
  return text
    .replace(linksBefore[language] ?? '', '')
    .replace(/^["“„«「]+|["”“»」]+$/g, '')
    .trim()
}
