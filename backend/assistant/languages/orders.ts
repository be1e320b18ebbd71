/*
 * Holds, for twelve languages, the vocabulary for telling whether a sentence orders something and
 * which kind it orders. A sentence can qualify in two ways: a general verb from `making` takes its
 * kind from a noun in `things`, while a verb in `deeds` already implies the kind. `links` then
 * separates a noun from the topic, and `tells` lists words that mark the sentence as a statement
 * or question instead. The values are regular expression source text, not compiled expressions, so
 * whoever combines them supplies the grouping, word boundaries and flags. Nothing here runs a
 * match or keeps state.
 */
import type { ProductKind, Wish } from '../wishes'
import type { Language } from './speech'

/** How people order something in a language. Each is a list for a regular expression. */
export interface Orders {
  /** What ends the sentence, where that isn't what it is about: "draw a cat". */
  last?: 'deed' | 'thing'
  /** Politeness and requests: with a name, all that may stand before the deed. */
  openers: string
  /** Deeds that a thing follows: "make". */
  making: string
  /** What stands in their place: "I need". */
  wants?: string
  /** What may ask for one that there is already, or only tell of one: "ich möchte einen Bericht schreiben". */
  shows?: string
  /** What may stand between the two: for whom, how many. */
  some?: string
  /**
   * The key under which a noun is listed decides the kind of product: in "make a deck about owls"
   * the verb says nothing about it, and "deck" makes it slides. Unlike `deeds`, this record is not
   * partial, so each language needs nouns for every kind. Searching has no noun here and can only
   * be asked for through `deeds`. Alternatives are tried from left to right, so a longer word
   * should come before its own beginning where no word boundary follows: with 图 ahead of 图片 in
   * Chinese, a match could stop after the first character and leave 片 to the topic.
   */
  things: Record<ProductKind, string>
  /** Between a thing and what it is about. */
  links: string
  /** Deeds that say all by themselves. */
  deeds: Partial<Record<Wish['kind'], string>>
  /** How the object of a deed begins where the same word tells, too: "dibuja bien" is said of who draws well. */
  objects?: string
  /**
   * Verbs and the like: "research was hard" orders none, nor does "slides about owls are fun"; and what asks, where that
   * comes first: "무엇을 그려줄 수 있나요?"
   */
  tells?: string
}

/** "Please", after the deed. */
const kudasai =
  '(?:ください|下さい|くれる|くれますか|くれませんか|もらえる|もらえますか|もらえませんか|ほしい)?[ねよ]?'
/**
 * Unlike the ending in `kudasai`, this one is required: "그려줘" matches `그려` plus this, but a bare
 * "그려" doesn't. The optional space accepts both "그려줘" and "그려 줘", and the final 요 is outside the
 * group so that it can follow any of the endings. "그려 주실 수 있나요" is read as 그려, the space, 주실, " 수
 * 있", 나 and 요. The outer group has to stay, because this text is pasted directly behind verb
 * stems; without it, the first | would end the verb's alternative, and "주세요" would count as a deed
 * on its own.
 */
const juseyo = ' ?(?:줘|주세요|줄래|주실래|주시겠어|(?:주실|줄) 수 있(?:나|어|을까))요?'

/**
 * Most values have | at the top level, so wrap each in a group before joining it to others. Groups
 * in here don't capture, which keeps the numbering of a combined expression intact. Optional
 * fields are really absent in some languages, and a template string would turn them into the word
 * "undefined". Avoid a stray |, since an empty alternative matches anywhere. Words such as "ppt"
 * are in lower case, so "PPT" needs a case-insensitive match. Some entries look around themselves:
 * after "investigar sobre ", the Spanish `(?<=sobre )` succeeds without consuming anything, so
 * "gatos" needs no article.
 */
export const orders: Record<Language, Orders> = {
  en: {
    // "Great research" praises.
    openers:
      "please|pls|(?:can|could|would|will) (?:you|u)|(?:i|we) (?:need|want) you to|let[’']?s|don[’']?t forget to|remember to|help (?:me|us)|ok(?:ay)?|yes|(?:no|great|thanks|thank you|perfect|cool|nice|awesome)(?=[,.!]| (?:now|can|could|please)\\b)|now|then|and|so|just",
    making: 'make|create|write|prepare|do|generate|design|build|draw|paint|put together',
    wants: "(?:i|we) (?:need|want)|(?:i|we)(?:[’']d| would) like|(?:can|could|may) (?:i|we) (?:have|get)",
    // It knows films to watch.
    shows: '(?:show|give)(?!.*\\b(?:film|movie)s?\\b)',
    some: 'me|us|an?|some|another|one|two|three|\\d+|short',
    things: {
      slides: 'slides?(?: ?show| deck)?|presentation|deck|powerpoint',
      film: 'video|film|movie|clip',
      research: 'research|report|essay',
      picture: 'picture|pic|image|drawing|painting|poster|logo|illustration|portrait',
    },
    links: 'about|on|of|with|showing|that shows',
    deeds: {
      research:
        'research(?: (?:on|about|into)| and (?:compare|summari[sz]e|explain))?(?! and\\b)|investigate',
      // Friends draw lots, too.
      picture:
        'draw(?! (?:(?:an?|the) )?(?:names?|winners?|straws|(?:lots?|numbers?|lines?)(?! of\\b| \\d))\\b)',
      search:
        'search(?: for)?|google|find(?: out)?|look (?:up|for)|tell (?:me|us) (?:more |something |a bit )?about|explain(?: to (?:me|us))?(?! to)',
    },
    // But not in "why diets are bad".
    tells:
      '(?<!\\b(?:why|how|what|which|who|where|when|whether|if|that)\\s.*)(?:is|are|was|were|has|have|had|will|went|shows?|takes?|suggests|says|proves|found that)',
  },
  es: {
    openers:
      'por favor|me|nos|puedes|podrías|puede|podría|no (?:te )?olvides(?: de)?|ahora|y|sí|vale|gracias',
    making:
      'haz(?:me|nos)?|haces|hagamos|crea|genera|prepara|escribe|(?:hacer|crear|generar|preparar|escribir)(?:me|nos)?|dibuja|pinta',
    wants: 'necesit(?:o|amos)|quiero|queremos',
    shows: '(?:muéstra|da)(?:me|nos)',
    some: 'un|una|unos|unas|otr[oa]|me|nos|\\d+',
    things: {
      slides: 'diapositivas|presentación',
      film: 'vídeo|video|película|corto',
      research: 'informe|reporte|investigación',
      picture: 'imagen|dibujo|pintura|cartel|logo',
    },
    links: 'sobre|acerca de|de|del|con',
    deeds: {
      // "Sobre todo de noche" is "above all at night", but "sobre todo tipo de perros" is what it is about.
      research: 'investiga(?:r? sobre(?! todo (?:de|en|por|con|las?|los|cuando)\\b))?',
      picture: 'dibuja|dibúja(?:me|nos)|dibujar(?:me|nos)?',
      search: 'busca|búsca(?:me|nos)|buscar(?:me|nos)?|cuénta(?:me|nos) (?:algo )?(?:sobre|del?)',
    },
    objects: 'un|una|unos|unas|el|la|los|las|al?|me|nos|\\d+|(?<=sobre )',
    tells: 'es|son|está|están|fue|era',
  },
  pt: {
    openers:
      'por favor|me|nos|(?:você |vc )?(?:pode|poderia|consegue)|vamos|não (?:se )?esque[cç]a de|agora|e|sim|obrigad[oa]',
    making:
      'faça|faz|crie|cria|gere|gera|prepare|escreva|(?:fazer|criar|gerar|preparar|escrever)|desenhe|desenha',
    wants: 'precis(?:o|amos) de|quero|queremos',
    shows: 'mostr[ae]|dê',
    some: 'um|uma|uns|umas|outr[oa]|me|nos|pra gente|\\d+',
    things: {
      slides: 'slides|apresentação',
      film: 'vídeo|filme|curta',
      research: 'relatório|pesquisa',
      picture: 'imagem|desenho|pintura|cartaz|logo',
    },
    links: 'sobre|de|do|da|dos|das|com',
    deeds: {
      research: 'pesquis(?:e|ar)(?: sobre)?',
      picture: 'desenhe|desenha|desenhar',
      search: 'busque|procure|(?:buscar|procurar)|(?:fale|fala|conte|conta) (?:sobre|d[aeo])',
    },
    objects: 'uma?|uns|umas|os?|as?|me|nos|\\d+|(?<=sobre )',
    tells: 'é|são|está|estão|foi|era|ficou',
  },
  fr: {
    openers:
      "s[’']il (?:te|vous) pla[iî]t|stp|svp|(?:est-ce que )?(?:tu (?:peux|pourrais)|vous (?:pouvez|pourriez))|(?:peux|pourrais)-tu|(?:pouvez|pourriez)-vous|n[’']oubliez? pas de|n[’']oublie pas de|maintenant|et|oui|merci|nous|me",
    making:
      'fais|faites|crée|créez|génère|générez|prépare|préparez|écris|écrivez|(?:faire|créer|générer|préparer|écrire)|dessine|dessinez',
    wants: "il (?:me|nous) faut|j[’']ai besoin|je (?:veux|voudrais)|on (?:veut|voudrait)",
    shows: 'montrez?|donnez?',
    some: 'un|une|des|de|d|moi|nous|\\d+',
    things: {
      slides: 'diapos|diapositives|présentation|diaporama|exposé',
      film: 'vidéo|film|clip',
      research: 'rapport|dossier|recherches?',
      picture: 'image|dessin|peinture|affiche|logo',
    },
    links: 'sur|à propos de|de|du|des|d|avec',
    deeds: {
      picture: 'dessine|dessinez|dessiner',
      search:
        'cherche|cherchez|recherche|recherchez|trouve|trouvez|(?:chercher|trouver)|parlez?[- ](?:moi|nous) d(?:es?|u)?',
    },
    objects: 'une?|des|les?|la|l|moi|nous|\\d+',
    tells: 'est|sont|était|étaient|a|ont|sera',
  },
  de: {
    openers: 'bitte|lass uns|vergiss nicht|jetzt|dann|und|danke|ja|nein|doch|mal',
    making: 'mach|mache|erstelle?|generiere?|schreibe?|bereite|zeichne|male',
    wants: '(?:ich|wir) brauchen?|(?:ich|wir) hätten? gern',
    shows: 'zeige?|gib|(?:ich|wir) möchten?',
    some: 'ein|eine|einen|noch|mir|uns|sie|bitte|mal|\\d+',
    things: {
      slides: 'folien|präsentation|vortrag|slides',
      film: 'video|film|clip',
      research: 'bericht|recherche|report',
      picture: 'bild|zeichnung|gemälde|plakat|logo',
    },
    links: 'über|zum thema|zu|von|vom|mit',
    deeds: {
      picture: 'zeichne|male|(?:zeichnen|malen) sie',
      search:
        'suche?(?: nach)?|recherchiere|(?:suchen|finden) sie|erzähle? (?:mir|uns) (?:et)?(?:was |mehr )?(?:über|von)',
    },
    objects: 'ein|eine|einen|der|die|das|den|mir|uns|bitte|\\d+',
    tells: 'ist|sind|war|waren|wird|hat|haben',
  },
  id: {
    openers: 'tolong|(?:kamu )?(?:bisa|bisakah|boleh)|coba|ayo|yuk|jangan lupa|sekarang|dan|i?ya|makasih',
    making: 'buat|buatkan|buatin|bikin|bikinin|hasilkan|tulis|tuliskan|siapkan',
    wants: '(?:aku|saya|kami|kita) (?:butuh|perlu|mau)',
    some: 'sebuah|satu|beberapa|kami|aku|saya|\\d+',
    things: {
      slides: 'slide|presentasi',
      film: 'video|film|klip',
      research: 'laporan|riset',
      picture: 'gambar|lukisan|poster|logo',
    },
    links: 'tentang|soal|mengenai|dari|dengan|seekor|seorang',
    deeds: {
      research: 'teliti',
      picture:
        'gambarkan|gambarin|lukis|lukiskan|(?:buat|buatkan|bikin|hasilkan)(?: saya| aku)?(?: sebuah)? gambar',
      search: 'cari|carikan|cariin|ceritakan (?:tentang|soal)',
    },
    objects: '\\S+',
    tells: 'itu|ini|sudah|udah|belum|bagus|lucu|seru',
  },
  ms: {
    openers: 'tolong|(?:awak )?(?:boleh|bolehkah)|sila|jom|jangan lupa|sekarang|dan|ya|terima kasih',
    making: 'buat|buatkan|tulis|tuliskan|sediakan|hasilkan|jana|lukis|lukiskan',
    wants: '(?:saya|kami|kita) (?:perlu|perlukan|nak|mahu)',
    some: 'sebuah|satu|beberapa|kami|saya|\\d+',
    things: {
      slides: 'slaid|pembentangan',
      film: 'video|filem|klip',
      research: 'laporan|kajian',
      picture: 'gambar|imej|lukisan|poster|logo',
    },
    links: 'tentang|mengenai|pasal|dari|dengan|seekor|seorang',
    deeds: {
      research: 'kaji|selidik',
      picture: 'lukis|lukiskan|(?:buat|buatkan|hasilkan|jana)(?: saya)?(?: satu| sebuah)? (?:gambar|imej)',
      search: 'cari|carikan|ceritakan (?:tentang|pasal)',
    },
    tells: 'itu|ini|sudah|dah|belum|tak|susah|memang',
  },
  fil: {
    openers:
      '(?:pwede|puwede)(?: mo| ka)?(?: ba| bang)?|paki|oo|opo|sige|ngayon|at|salamat|huwag kalimutang|kaming|akong',
    making:
      '(?:gumawa|gawa)(?: ka| kayo)?|(?:gawan|igawa)(?: mo| ninyo)?(?: kami| ako)?|pakigawa|mag-generate(?: ka| kayo)?|sumulat|iguhit',
    wants: '(?:kailangan|gusto) (?:ko|namin|natin)',
    some: 'nga|po|ng|isang|mga|\\d+',
    things: {
      slides: 'slides|presentation|presentasyon',
      film: 'video|pelikula',
      research: 'report|ulat|research',
      picture: 'larawan|image|drawing|picture|poster|logo',
    },
    links: 'tungkol sa|tungkol kay|ng mga|ng|na',
    deeds: {
      research: 'i-research|mag-research (?:ka|kayo)|saliksikin',
      picture: '(?:iguhit|pakiguhit|i-drawing)(?: mo)?|gumuhit (?:ka|kayo)',
      search: '(?:hanapin|pakihanap)(?: mo)?|magkwento ka tungkol sa',
    },
    objects: '\\S+',
    tells: 'ay|si|ako|yung|ko|niya|nila|kahapon|kanina',
  },
  vi: {
    openers:
      '(?:bạn )?(?:có thể|giúp(?: mình| tôi| tớ)?)|làm ơn|hãy|đừng quên|bây giờ|và|vâng|có(?=,)|cảm ơn',
    making: 'làm|tạo|viết|soạn|chuẩn bị|vẽ',
    wants: '(?:mình|tôi) (?:cần|muốn)',
    some: 'giúp|cho|mình|tôi|tớ|một|vài|bài|bản|bức|\\d+',
    things: {
      slides: 'slide|thuyết trình|bài thuyết trình|bản trình bày',
      film: 'video|phim|clip',
      research: 'báo cáo',
      picture: 'tranh|hình|ảnh|poster|logo',
    },
    links: 'về|của|với',
    deeds: {
      research: 'tìm hiểu',
      picture: 'vẽ|tạo (?:một )?(?:bức )?(?:hình ảnh|hình|ảnh)',
      search: 'tìm|tìm kiếm|tra|kể (?:cho (?:mình|tôi|tớ) )?(?:nghe )?về',
    },
    objects: 'cho|giúp|một|hai|ba|bốn|con|cái|chiếc|ngọn|ngôi|cây|bông|chúng',
    tells: 'là|thì|rất|quá|rồi|lắm|ghê',
  },
  th: {
    openers: 'ใช่|ช่วย|กรุณา|รบกวน|อย่าลืม',
    making: 'ทำ|สร้าง|เขียน|เตรียม|วาด',
    wants: 'ขอ|อยากได้',
    some: 'ให้เรา|ให้ฉัน',
    things: {
      slides: 'สไลด์|พรีเซนเทชัน|พรีเซนต์|งานนำเสนอ',
      film: 'วิดีโอ|คลิป|หนังสั้น',
      research: 'รายงาน',
      picture: 'รูป|ภาพ',
    },
    links: '(?:เรื่อง|เกี่ยวกับ)(?!.*แล้ว)',
    deeds: {
      research: 'ค้นคว้า(?:เรื่อง)?',
      picture:
        'วาด(?!(?:รูป|ภาพ)?(?:สวย|เก่ง|ยาก|สนุก|เป็น|ได้|อยู่|ไม่|มา))(?:รูป|ภาพ)?|(?:ทำ|สร้าง)(?:รูป)?ภาพ(?!ได้|เป็นไหม|อะไร|ยังไง|อย่างไร|ไม่|(?:ให้)?หน่อย)',
      search: 'ค้นหา|หา',
    },
    tells: 'แล้ว|มาก|จัง|เมื่อวาน',
  },
  ja: {
    last: 'deed',
    openers: 'ねえ|すみません|じゃあ|次は|(?:はい|うん|ありがとう(?:ございます)?)(?=[\\s、。！])',
    making: `(?:作って|作成して|生成して|書いて|描いて|まとめて)${kudasai}|お願い(?:します|できますか)?`,
    things: {
      slides: 'スライド|プレゼン|発表資料',
      film: '動画|ビデオ|映像|ムービー',
      research: 'レポート',
      picture: '絵|イラスト|画像|ポスター|ロゴ',
    },
    links: 'についての?|に関する|のことを?|の|を',
    deeds: {
      research: `(?:リサーチ|調査)して${kudasai}`,
      picture: `描いて${kudasai}`,
      search: `(?:検索して|探して|調べて|について教えて)${kudasai}|検索`,
    },
    tells:
      '誰か|(?:何[をの]|どんな)(?:絵|画像|動画|描)|^(?:絵|画像|動画)も|(?:なんで|何で|なぜ|どうして)(?:絵|画像|動画)を',
  },
  ko: {
    last: 'deed',
    openers: '저기|혹시|그럼|이제|(?:네|예|응|좋아요?|고마워요?|감사합니다)(?=[\\s,.!])',
    making: `(?:만들어|써|그려|작성해|생성해|준비해)${juseyo}|부탁(?:해요?|드려요|합니다)`,
    things: {
      slides: '슬라이드|발표 ?자료|프레젠테이션|피피티|ppt',
      film: '영상|비디오|동영상',
      research: '보고서',
      picture: '그림|이미지|포스터|로고',
    },
    links: '에 대한|에 대해서?|에 관한|을|를|의',
    deeds: {
      research: `(?:조사|리서치|연구)해${juseyo}`,
      picture: `그려${juseyo}`,
      search: `(?:검색해|찾아(?: ?봐)?|알아봐|에 대해서? (?:알려|말해|얘기해))${juseyo}|검색`,
    },
    tells:
      '(?:뭐|뭘|무엇을|무슨|어떤)(?: 걸)? ?(?:그림|그려|이미지|영상)|^(?:그림|이미지|영상)도|^왜 (?:그림|이미지|영상)[은을를]? 안 ',
  },
  zh: {
    last: 'thing',
    openers:
      '请|麻烦你?|你?能不能|你?可以|你?能|帮(?:我们|我|忙)?|[给为](?:我们|我)|别忘了|现在|再|好的?|是的',
    making: '做|制作|写|生成|创建|准备|设计|画|我们?想?要',
    some: '一?[个份张段部幅篇]|一些',
    things: {
      slides: '幻灯片|演示文稿|ppt',
      film: '视频|短片|影片',
      research: '报告',
      picture: '图片|图像|图画|海报|插画|画|图',
    },
    links: '关于|介绍|有关',
    deeds: {
      research: '(?:研究|调研|调查)一下',
      picture: '画(?=一?[张幅个只条头匹座朵辆间棵]|一些)|画出',
      search: '搜索|[搜查找]一下|查查|找找|找(?=一?[家个])|介绍一下(?!，)',
    },
    tells: '了',
  },
}
