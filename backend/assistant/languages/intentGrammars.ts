import type { Intent, ProductKind } from '../parseIntent'
import type { Language } from './translations'

/** How users phrase requests in a language. Each field lists alternatives for a regular expression. */
export interface IntentGrammar {
  /** The end of a request, if that isn't the topic as in "draw a cat". */
  sentenceEnd?: 'verb' | 'noun'
  /** Polite phrases that can come before the verb. */
  politeOpeners: string
  /** Verbs that need a noun from `nounsByKind`: "make". */
  makeVerbs: string
  /** Used instead of `makeVerbs`: "I need". */
  wantPhrases?: string
  /** May ask for an existing product, or just mention one: "ich möchte einen Bericht schreiben". */
  showVerbs?: string
  /** Words between verb and noun: for whom, how many. */
  determiners?: string
  nounsByKind: Record<ProductKind, string>
  /** Words between noun and topic. */
  aboutPrepositions: string
  /** Verbs that imply the kind of product: "draw". */
  verbsByKind: Partial<Record<Intent['kind'], string>>
  /**
   * The words that have to follow a verb in `verbsByKind` if it may also be a statement: "dibuja bien" says that
   * somebody draws well.
   */
  objectStarts?: string
  /** Words that rule out a request: "research was hard", "slides about owls are fun", "무엇을 그려줄 수 있나요?". */
  statementWords?: string
  /**
   * Signs that a sentence may not be a request, so the assistant asks before it spends credits: "I need a picture of
   * your passport" wants an existing one, and "dibuja horas y horas" says that somebody draws for hours.
   */
  ambiguousPhrases?: string
}

/** "Please" after the verb. */
const japanesePlease =
  '(?:ください|下さい|ちょうだい|くれる|くれますか|くれませんか|もらえる|もらえますか|もらえませんか|いただけますか|(?:ほしい|欲しい)(?:です)?)?[ねよな]?(?:[、\\s]*お願い(?:します)?)?(?:\\s*[ー〜～！\\p{Extended_Pictographic}])*'
const koreanPlease =
  ' ?(?:봐 ?)?(?:줘|주세요|주라|줄래|주실래|주시겠어|(?:주실|줄) 수 있(?:나|어|을까)|봐)요?[~ㅋㅎㅠㅜ^]*'

export const intentGrammars: Record<Language, IntentGrammar> = {
  en: {
    // "Great research" is praise.
    politeOpeners:
      "please|pls|(?:can|could|would|will) (?:you|u)|(?:i|we) (?:need|want) you to|let[’']?s|don[’']?t forget to|remember to|help (?:me|us)|ok(?:ay)?|yes|(?:no|great|thanks|thank you|perfect|cool|nice|awesome)(?=[,.!]| (?:now|can|could|please)\\b)|now|then|and|so|just",
    makeVerbs: 'make|create|write|prepare|do|generate|design|build|draw|paint|put together',
    wantPhrases:
      "(?:i|we) (?:need|want)|(?:i|we)(?:[’']d| would) like|(?:can|could|may) (?:i|we) (?:have|get)",
    // "Show me a movie" asks for one to watch, which the assistant can suggest.
    showVerbs: '(?:show|give)(?!.*\\b(?:film|movie)s?\\b)',
    determiners: 'me|us|an?|some|another|one|two|three|\\d+|short',
    nounsByKind: {
      slides: 'slides?(?: ?show| deck)?|presentation|deck|powerpoint',
      film: 'video|film|movie|clip',
      research: 'research|report|essay',
      picture: 'picture|pic|image|drawing|painting|poster|logo|illustration|portrait',
    },
    aboutPrepositions: 'about|on|of|with|showing|that shows',
    verbsByKind: {
      research:
        'research(?: (?:on|about|into)| and (?:compare|summari[sz]e|explain))?(?! and\\b)|investigate',
      // "Draw lots" and "draw a line" don't ask for an image.
      picture:
        'draw(?! (?:(?:an?|the) )?(?:names?|winners?|straws|(?:lots?|numbers?|lines?)(?! of\\b| \\d))\\b)',
      search:
        'search(?: for)?|google|find(?: out)?|look (?:up|for)|tell (?:me|us) (?:more |something |a bit )?about|explain(?: to (?:me|us))?(?! to)',
    },
    // But not after question words, as in "research why diets are bad".
    statementWords:
      '(?<!\\b(?:why|how|what|which|who|where|when|whether|if|that)\\s.*)(?:is|are|was|were|has|have|had|will|went|shows?|takes?|suggests|says|proves|found that)',
    ambiguousPhrases:
      '(?:need|want|like|have|get) (?:an? |some )?(?:pic|picture|image|video|film|clip|report) (?:of|with)|research (?:paper|trip|project)',
  },
  es: {
    politeOpeners:
      'por favor|porfa|oye|me|nos|puedes|pod[eé]s|podr[ií]as|puede|podr[ií]a|ayudas? a|ay[uú]da(?:me|nos) a|(?:quiero|necesito|queremos|necesitamos) que|no (?:te )?olvides(?: de)?|ahora|y|sí|si(?=,)|vale|va|órale|ok|gracias',
    makeVerbs:
      'haz(?:me|nos)?|hac[eé](?:me|nos)|hacé|haces|hagas|hagamos|cr[eé]a(?:me|nos)?|gen[eé]ra(?:me|nos)?|prep[aá]ra(?:me|nos)?|escr[ií]be(?:me|nos)?|(?:hacer|crear|generar|preparar|escribir)(?:me|nos)?|ay[uú]da(?:me|nos) con|dibuja|pinta',
    wantPhrases: 'necesit(?:o|amos)|quiero|queremos',
    showVerbs: '(?:mu[eé]stra|da)(?:me|nos)',
    determiners: 'un|una|unos|unas|otr[oa]|me|nos|\\d+',
    nounsByKind: {
      slides:
        '(?:diapositivas|presentaci[oó]n|exposici[oó]n|expo|power ?point|ppt)(?: para (?:el cole(?:gio)?|la u(?:ni(?:versidad)?)?|mi (?:clase|escuela|tarea)))?',
      // "Quiero una película de terror" asks for one to watch.
      film: 'v[ií]deos?|clip|corto|(?<!(?:quiero|queremos) .*)película',
      research: 'informe|reporte|investigaci[oó]n|ensayo|resumen(?= sobre)',
      picture:
        'imagen|im[aá]genes|dibujo|ilustraci[oó]n|pintura|cartel|p[oó]ster|logo|(?<!(?:quiero|queremos|necesito|necesitamos) .*)foto',
    },
    // "Un video para el cumpleaños de Ana" isn't about Ana alone.
    aboutPrepositions: 'sobre|acerca de|(?<!(?:cumpleaños|cumple|fiesta|boda|clase) )del?|con',
    verbsByKind: {
      // "Sobre todo de noche" is "above all at night", but "sobre todo tipo de perros" is what it is about.
      research: 'invest[ií]ga(?:me|nos)?(?:r? sobre(?! todo (?:de|en|por|con|las?|los|cuando)\\b))?',
      picture: '(?:dib[uú]j(?:[aá]|ar|es)|p[ií]nta(?=me|nos))(?:me|nos)?(?: a)?',
      search:
        '(?:b[uú]sc(?:á|a(?:r?(?:me|nos)?|s|l[oa]s?))|busques|googlea|averigua)(?: en (?:internet|google))?(?: info(?:rmaci[oó]n)?(?: sobre| del?)?)?|(?:cu[eé]nta|cont[aá]|h[aá]bla|plat[ií]ca)(?:me|nos) (?:algo |m[aá]s )?(?:sobre|del?)|expl[ií]ca(?:me|nos|s)',
    },
    // Includes most plurals: "dibuja gatos", but not "dibuja todos los días".
    objectStarts:
      'un|una|unos|unas|el|la|los|las|al|algo|\\d+|(?<=(?:sobre|me|nos| a) )|(?!tod|antes|apenas)\\p{L}{3,}[aeo]s|qué|quién(?:es)?|cómo|cuándo|dónde|cuál(?:es)?|cuánt[oa]s?|por qué',
    statementWords: 'es|son|está|están|fue|era',
    ambiguousPhrases:
      '(?:quiero|queremos|necesito|necesitamos)(?!.* sobre )|^(?:hacer|crear|generar|preparar|escribir|investigar|dibujar)|fotos?|(?:dibuja|pinta)(?! (?:una?|unos|unas|al?|\\d+) )|investiga(?! sobre)|resumen|v[ií]deos|im[aá]genes',
  },
  pt: {
    politeOpeners:
      'por favor|boa noite|e aí(?: zorvi)?|me|nos|eu|(?:você |vc )?(?:pode(?:ria)?|podia|consegue)|dá pra|tem como|me ajuda a|vamos|bora|não (?:se )?esque[cç]a de|agora|e|sim|valeu|obrigad[oa]',
    makeVerbs:
      'faça|faz|crie|cria|gere|gera|prepar[ae]|escrev[ae]|mont[ae]|(?:fazer|criar|gerar|preparar|escrever|montar)|desenhe|desenha',
    wantPhrases: '(?:precis(?:o|amos)|gostaria) de|quero|queria|queremos',
    showVerbs: 'mostr[ae]|dê|dá',
    determiners: 'um|uma|uns|umas|outr[oa]|me|nos|aí|pra (?:gente|mim|nós)|\\d+',
    nounsByKind: {
      slides: 'slides?|apresentação(?: (?:de|em) (?:slides|powerpoint))?|ppt|powerpoint',
      film: 'v[ií]deo|filme|curta',
      // "Preciso de um trabalho" asks for a job.
      research: 'relatório|pesquisa|(?:trabalho|resumo|redação|texto)(?= sobre)',
      picture: 'imagem|desenho|pintura|ilustração|figurinha|cartaz|logo',
    },
    aboutPrepositions: 'sobre|de|do|da|dos|das|com',
    verbsByKind: {
      research: 'pesquis(?:e|ar) sobre',
      picture: 'desenhe|desenha|desenhar',
      // "Conta de luz" is a bill, "pesquisa mostra" begins a headline, and "pode procurar sim" is a yes.
      search:
        '(?:busc(?:a|ar)|busque|procur(?:e|a|ar)|pesquis(?:e|ar)|pesquisa(?= (?:aí|pra|uma?|[oa]s?|quem|qual|quanto|onde|como)(?!\\p{L}))|(?:ach[ae]|encontr[ae])(?= (?:aí|pra|uma?|uns|umas)(?!\\p{L})))(?: (?:aí|sim|pra (?:gente|mim|nós)))?|expli(?:ca|que)|fal[ae] (?:mais |um pouco )?(?:sobre|d[aeo])|cont[ae] (?:mais |um pouco )?sobre',
    },
    objectStarts:
      'uma?|uns|umas|os?|as?|meus?|minhas?|noss[oa]s?|me|nos|aí|pra (?:gente|mim|nós)|\\d+|(?<=(?:sobre|desenhe) )',
    statementWords: 'é|são|está|estão|tá|foi|era|ficou|tem|mostra|mostrou|diz|revela|aponta',
    ambiguousPhrases:
      '(?:quero|queria|queremos|precis(?:o|amos)|gostaria)(?!.* sobre )|^(?:fazer|criar|gerar|preparar|escrever|montar|desenhar|pesquisar)|bora|vamos|desenha(?! (?:(?:aí|pra (?:gente|mim)) )?(?:uma?|uns|umas|meus?|minhas?|\\d+) )',
  },
  fr: {
    politeOpeners:
      "s[’']il (?:te|vous) pla[iî]t|stp|svp|(?:est-ce que )?(?:tu (?:peux|pourrais)|vous (?:pouvez|pourriez))|(?:peux|pourrais)-tu|(?:pouvez|pourriez)-vous|tu (?:me|nous)|tu veux bien|ok|allez|n[’']oubliez? pas de|n[’']oublie pas de|maintenant|vas[- ]y|et|oui|merci|nous|me",
    makeVerbs:
      'fais|faites|crée|créez|génère|générez|prépare|préparez|écris|écrivez|rédigez?|(?:faire|créer|générer|préparer|écrire|rédiger)|dessine|dessinez',
    wantPhrases:
      "il (?:me|nous) faut|j[’']ai besoin|j[’']aimerais|je (?:veux|voudrais)|on (?:veut|voudrait|aimerait)",
    // "Un rapport sur le chocolat" may be a request, but "un film de Truffaut" is a topic.
    showVerbs: 'montrez?|donnez?|(?:une?|des)(?! (?:film|photo|clip))',
    determiners: 'un|une|des|de|d|moi|nous|\\d+',
    nounsByKind: {
      slides: 'diapos?|diapositives|présentation|diaporama|exposé|power ?point|ppt|slides',
      film: 'vidéo|film|clip',
      research: 'rapport|dossier|recherches|résumé',
      picture: 'image|photo|dessin|peinture|affiche|logo|illustration',
    },
    // "Une affiche pour la fête de l’école" isn’t about the school.
    aboutPrepositions: 'sur|à propos de|(?<!\\spour\\s(?!moi|nous).*)(?:de|du|des|d|avec)',
    verbsByKind: {
      picture: 'dessine[srz]?',
      search:
        '(?:(?:re)?cherche[srz]?|trouve[rz]?|trouves(?= (?:une?|des) ))(?:(?:[- ](?:moi|nous))? des infos sur)?|donnez?[- ](?:moi|nous) des infos sur|(?:fai(?:s|tes|re)|lance)(?:[- ](?:moi|nous))? une (?:petite )?recherche(?: sur)?|parlez?[- ](?:moi|nous) d(?:es?|u)?|expliquez?[- ](?:moi|nous)|dis[- ](?:moi|nous) tout sur|renseigne[- ]toi sur',
    },
    objectStarts: 'une?|des|les?|la|l|m(?:on|a|es)|n(?:otre|os)|moi|nous|\\d+',
    statementWords: 'est|sont|était|étaient|a|ont|sera',
    ambiguousPhrases:
      "(?:j[’']ai besoin|j[’']aimerais|je (?:veux|voudrais)|on (?:veut|voudrait|aimerait)|il (?:me|nous) faut)(?!.* sur )|^(?:faire|créer|générer|préparer|écrire|rédiger|dessiner)|photos?",
  },
  de: {
    politeOpeners: 'bitte|lass uns|vergiss nicht|jetzt|dann|und|danke|ja|nein|doch',
    // "Mal" is "once", too: "mal ein Tag ohne Regen".
    makeVerbs:
      'mache?|erstelle?|generiere?|schreibe?|bereite|gestalte?|bastel|zeichne|male|mal(?= (?:(?:mir|uns|bitte) )*ein bild)',
    wantPhrases: '(?:(?:ich|wir) )?(?:brauch(?:en?)?|bräuchten?)|(?:ich|wir) hätten? gern',
    showVerbs: 'zeige?|gib|(?:ich|wir) (?:möchten?|will|wollen)',
    determiners: 'ein|eine|einen|ne|nen|noch|mir|uns|sie|bitte|mal|doch|kurz|schnell|\\d+',
    nounsByKind: {
      slides: 'folien|(?:power ?point-?)?präsentation|power ?point|ppt|präsi|vortrag|referat|slides',
      film: '(?:geburtstags)?video|film|clip',
      research: 'bericht|recherche|report|aufsatz',
      picture: 'bild|zeichnung|gemälde|plakat|poster|logo|(?:geburtstags|einladungs)karte',
    },
    // The topic becomes a title: "über den Klimawandel" loses its "den", but "den Zweiten Weltkrieg" would be wrong
    // without it. "Bild einer Katze" has no preposition.
    aboutPrepositions:
      'über den(?! \\S+en )|über|zum thema|(?:von|mit) (?:ei)?ne[mr](?! \\S+en )|zu[mr](?! \\S+en )|zu|von|vom|mit|auf dem|einer(?! \\S+en )|(?=(?:zu[mr]|eine[rs]) )',
    verbsByKind: {
      picture:
        '(?:zeichne|male|mal(?= (?:mir|uns|bitte|nen?|eine?n?) (?!frage|pause|paar|ander|bisschen)))(?: (?:mir|bitte|mal|doch|uns(?= (?:bitte|mal|nen?|eine?n?) )))*(?: (?:einen(?! \\S+en )|nen?))?|(?:zeichnen|malen) sie',
      search:
        '(?:such(?:e|t)?|goog(?:le?|el)|recherchiere?)(?: (?:mal|doch|bitte|mir|uns|im (?:netz|internet)))*(?: (?:nach|über|zum thema|zu))?|(?:suchen|finden) sie|finde?(?: (?:mal|bitte|mir|uns|(?:he)?raus))+|raussuche|(?:schau|guck|sieh)(?: (?:gerne|bitte|mal))* nach|erklär[es]?(?: (?:mal|bitte|mir|uns))*|erzähle?(?: (?:mal|doch|bitte|mir|uns))* (?:et)?(?:was |mehr )?(?:über|von)',
    },
    // "Zeichne gerade, ruf später an"
    objectStarts: '(?!(?:gerade|gern|viel|oft|heute|am|im|auch|nur|nicht|so)(?!\\p{L}))(?=\\p{L}|\\d)',
    statementWords: 'ist|sind|war|waren|wird|hat|haben',
    ambiguousPhrases:
      '(?:brauch(?:en?)?|bräuchten?|hätten?)(?!.* (?:über|zum thema) )|^mal(?! (?:mir|uns|bitte|ein bild))|(?:male|zeichne)(?! (?:(?:bitte|mal|doch) )*(?:mir|uns|eine?n?|nen?|\\d+) )',
  },
  id: {
    politeOpeners:
      '(?:minta )?tolong(?:in)?|mohon|(?:kamu )?(?:bisa|bisakah|boleh)|bantu(?:in)?(?: (?:aku|saya|kami))?|coba|ayo|yuk|jangan lupa|sekarang|terus|dan|oke?|i?ya(?: dong)?|makasih|eh|kak',
    // "Bikin video pake kredit gak" asks what it costs.
    makeVerbs:
      '(?!.* (?:(?:berapa|pake|pakai) kredit|(?:gratis|bayar) (?:n?gg?ak?|atau)(?!\\p{L})))(?:buat|bikin)(?:kan|in|lah)?|hasilkan|tulis(?:kan|in)?|siap(?:kan|in)|susun(?:kan|in)?|desain(?:kan|in)?|generate',
    wantPhrases: '(?:aku|saya|kami|kita) (?:butuh|perlu)',
    showVerbs:
      '(?:(?:aku|saya|kami|kita) )?(?:mau|ingin|peng[ei]n|minta)(?: (?:di)?(?:buat|bikin)(?:kan|in)?)?|kasih(?: lihat)?|tunjuk(?:kan|in)',
    determiners: 'sebuah|satu|beberapa|kami|kita|aku|saya|dong|\\d+',
    nounsByKind: {
      slides: '(?:slides?|presentasi|ppt|power ?point)(?: (?:singkat|\\d+ (?:slide|halaman)))?',
      film: '(?:video(?! call)|film|klip)(?: (?:pendek|singkat))?',
      research: '(?:laporan|riset|makalah)(?: singkat)?',
      picture: 'gambar|lukisan|ilustrasi|poster|logo',
    },
    // Usually, there is no preposition: "buatkan gambar kucing". But "untuk" doesn't start a topic.
    aboutPrepositions:
      'tentang|soal|mengenai|dari|dengan|buat|seekor|seorang|(?<!\\suntuk\\s.*)(?=\\S)(?!untuk\\s)',
    verbsByKind: {
      research: 'teliti|riset(?:kan|in)',
      // "Gambarnya bagus" and "gambar ini bagus" are praise.
      picture:
        'gambar(?:kan|in)(?: dong)?|gambar(?! (?:itu|ini|apa(?:an)?|kamu|yang|tadi)(?!\\p{L})|.*(?:nya|bagus|keren|jelek)(?!\\p{L}))|lukis(?:kan|in)?',
      search:
        '(?:cari|telusuri|google)(?:kan|in)?(?: (?:aku|saya|kami|kita|dong))?(?: (?:tahu|tau|info(?:rmasi)?))?(?: (?:tentang|soal|mengenai))?|(?:cerita|jelas)(?:kan|in) (?:tentang|soal)',
    },
    objectStarts: '\\S+',
    statementWords: 'itu|ini|sudah|udah|belum|bagus|lucu|seru',
    ambiguousPhrases:
      '(?:aku|saya|kami|kita) (?:butuh|perlu|mau)(?!.* tentang )|ayo|yuk|bareng|dulu|lagi|kemarin|sampai|(?:video|gambar|laporan|presentasi|poster) (?:di|ke|sama|dari|dengan|call)|(?:teliti|laporan|makalah|presentasi|ppt|slides?)(?! (?:singkat )?(?:tentang|soal|mengenai))',
  },
  ms: {
    politeOpeners:
      '(?:minta )?tolong|(?:(?:awak|kau) )?(?:boleh|bolehkah)(?: tak| ke)?(?: awak)?|sila|cuba|jom|jangan lupa|sekarang|dan|ya|ok(?:ey)?|terima kasih|we[hi]',
    makeVerbs: 'buat(?:kan|lah)?|tulis(?:kan)?|sediakan|siapkan|hasilkan|jana|cipta|lukis(?:kan)?',
    wantPhrases: '(?:saya|aku|kami|kita) (?:perlu|perlukan|nak|mahu)',
    // "Saya kena buat laporan tentang teh" may not be a request, so the assistant asks first.
    showVerbs: 'tunjukkan|beri|bagi|(?:(?:saya|aku|kami|kita) )?(?:nak|mahu|kena|perlu)(?: buat)?',
    determiners: 'sebuah|satu|beberapa|sekeping|kami|saya|aku|\\d+',
    nounsByKind: {
      slides: 'slaid|slides?|pembentangan|presentation|powerpoint',
      film: 'video|filem|klip',
      research: 'laporan|report|kajian|esei|karangan',
      picture: 'gambar|imej|lukisan|poster|logo',
    },
    aboutPrepositions: 'tentang|mengenai|pasal|dari|dengan|seekor|seorang',
    verbsByKind: {
      research: 'kaji|selidik',
      // No preposition between noun and topic: "buat video matahari terbenam".
      slides: '(?:buat|buatkan|sediakan)(?: saya| kami| aku)? (?:slaid|slides?)|(?:slaid|slides?) pasal',
      film: '(?:buat|buatkan|hasilkan|jana)(?: saya| kami| aku)?(?: satu| sebuah)? (?:video|klip)',
      picture:
        'lukis|lukiskan(?: saya| kami| aku)?|(?:buat|buatkan|hasilkan|jana|nak)(?: saya| kami| aku)?(?: satu| sebuah| sekeping)? (?:gambar|imej|poster|logo)',
      search:
        '(?:cari|carikan)(?: lah?)?(?: saya| kami| aku)?(?: (?:maklumat|info))?(?: (?:tentang|pasal|mengenai))?|google|(?:terangkan|explain|search|bagi info)(?: (?:tentang|pasal|mengenai))?|(?:ceritakan|cerita)(?: sikit)? (?:tentang|pasal|mengenai)',
    },
    statementWords: 'itu|ini|sudah|dah|belum|tak|susah|memang',
    ambiguousPhrases:
      '(?:saya|aku|kami|kita) (?:perlu(?:kan)?|nak|mahu)(?!.* (?:tentang|pasal|mengenai) )|nak (?:gambar|imej|poster|logo)|jom|dulu|semalam|sampai|(?:video|gambar|laporan|report|slaid|slides?|poster|lukis) (?:di|ke|kat|sebab|dengan|dari|untuk|call)|(?:kaji|selidik|laporan|report|slaid|slides?)(?! (?:tentang|pasal|mengenai))|^(?:slaid|slides?) pasal',
  },
  fil: {
    politeOpeners:
      '(?:pwede|puwede)(?: mo| ka)?(?: po)?(?: ba| bang)?|paki|oo|opo|sige|uy|ngayon|at|salamat|huwag kalimutang|kaming|akong',
    makeVerbs:
      "(?:gumawa|gawa)(?: ka| kayo)?|(?:gawan|igawa)(?: mo| ninyo| n[’']?yo)?(?: kami| ako| ko)?|(?:pa|paki) ?gawa|patulong gumawa|mag-generate(?: kayo)?|(?:(?:mag|i)-?)?(?:create|generate) (?:ka|mo)|sumulat|iguhit",
    wantPhrases: '(?:kailangan|gusto|need) (?:ko|namin|natin)',
    determiners: 'nga|naman|po|ng|isang|mga|\\d+',
    nounsByKind: {
      slides: '(?:slides|ppt|powerpoint|presentation|presentasyon)(?: (?:nga|naman))?',
      film: 'video|pelikula',
      research: 'report|ulat|research',
      picture: 'larawan|image|drawing|picture|pic|poster|logo',
    },
    aboutPrepositions: 'tungkol sa|tungkol kay|about sa|about|ng mga|ng|na',
    verbsByKind: {
      research:
        '(?:i-?research|saliksikin)(?: mo)?|research mo|mag-?research (?:ka|kayo)(?: (?:tungkol sa|about(?: sa)?))?',
      picture:
        '(?:(?:iguhit|pakiguhit|i-?drawing)(?: mo)?|gumuhit (?:ka|kayo))(?: (?:nga|naman|po))*(?: ng)?|(?:(?:mag[- ]?)?drawing ka|pa[- ]?drawing|drawing mo(?: nga)? (?:a?ko|kami))(?: (?:nga|naman|po))* ng',
      search:
        '(?:(?:(?:i|mag|paki|pa)[- ]?)?(?:search|google)(?: mo| ka)?|(?:hanapin|pakihanap)(?: mo)?|(?:mag)?hanap (?:ka|tayo)|maghanap|hanap(?=\\W*$)|hanapan mo (?:ako|ko|kami)|pahanap|(?:mag)?ku?wento ka|(?:i-?)?explain mo|ipaliwanag mo)(?: (?:nga|naman|po))*(?: (?:ng|ang|yung|kung|tungkol (?:sa|kay)|about(?: sa)?))?',
    },
    objectStarts: '\\S+',
    statementWords: 'ay|si|ako|yung|(?<!para sa \\p{L}+ )ko|niya|nila|kahapon|kanina',
    ambiguousPhrases:
      '(?:kailangan|gusto|need) (?:ko|namin|natin)(?!.* (?:tungkol|about) )|tayo|natin|muna|bukas|(?:project|subject) (?:namin|ko)|(?<!mag[- ]?)drawing ka',
  },
  vi: {
    politeOpeners:
      '(?:bạn )?(?:ơi|có thể|giúp(?: mình| tôi| tớ)?)|nhờ bạn|(?:mình|tôi) (?:cần|muốn)(?:(?: nhờ)? bạn|(?= (?:làm|tạo|viết) ))|làm ơn|hãy|đừng quên|bây giờ|giờ|và|vâng|ok|có(?=,)|c[ảá]m ơn',
    makeVerbs: 'làm|tạo|viết|soạn|chuẩn bị|vẽ|thiết kế',
    wantPhrases: '(?:nhóm )?(?:mình|tôi) (?:cần|muốn)',
    showVerbs: 'cho (?:mình|tôi)(?: xin| xem)?',
    // "Vẽ cho mình một con mèo" is about "con mèo".
    determiners:
      'giúp|giùm|dùm|hộ|cho|(?:bọn |tụi |nhóm )?mình|tôi|tui|tớ|em(?! (?:bé|gái|trai))|một|vài|bài|bản|bức|tấm|cái|con|\\d+',
    nounsByKind: {
      slides:
        '(?:bài )?(?:(?:slide|powerpoint|ppt)(?:(?: cho (?:mình|em))?(?: (?:để|đi))? thuyết trình)?|thuyết trình)(?: (?:ở|trên|cho) (?:lớp|trường))?|bản trình bày',
      film: 'video|phim|clip',
      research: 'báo cáo|tiểu luận',
      picture: 'tranh|hình ảnh|hình|ảnh|poster|logo',
    },
    // "Video chúc mừng năm mới" has no preposition.
    aboutPrepositions:
      '(?:nói )?về(?: chủ đề| đề tài)?|chủ đề|đề tài|của|với|cho(?= môn )|(?=(?:chúc|sinh nhật|giới thiệu|quảng cáo|bài|môn) )',
    verbsByKind: {
      research: 'nghiên cứu(?: về)?',
      // "Vẽ đẹp thế" is praise, and "tạo ảnh tốn mấy điểm" asks for the price.
      picture:
        '(?!.* (?:tốn|(?:nhiêu|mấy) điểm|miễn phí|free)(?!\\p{L}))(?:vẽ(?! (?:đẹp|xấu|giỏi|khéo))|(?:tạo|làm|thiết kế)(?: (?:giúp|giùm|dùm|hộ|cho|mình|tôi|tui|một|bức|tấm|cái))* (?:hình ảnh|hình|ảnh|poster|logo))',
      search:
        '(?:tìm hiểu|tìm kiếm|tìm|kiếm(?! (?:được|tiền))|tra cứu|tra|search|google)(?: thử)?(?: (?:giúp|giùm|dùm|hộ|cho)(?: (?:mình|tôi|tui))?)?(?: thông tin)?(?: về)?|(?:kể|nói) (?:cho (?:mình|tôi|tớ) )?(?:nghe )?về',
    },
    statementWords: 'là|thì|rất|quá(?! (?:khứ|trình))|rồi|lắm|ghê|xong|chưa|gì',
    ambiguousPhrases:
      '(?:mình|tôi) (?:cần|muốn)(?!.* về )|(?:video|slide|báo cáo|thuyết trình|phim|ảnh|hình|tranh) (?:với|ở|cả)|về (?:nhà|khuya|muộn)|nghiên cứu(?! về)|vẽ(?! (?:cho|giúp|giùm|dùm|hộ|một|hai|ba|bốn|con|cái|chiếc|ngọn|ngôi|cây|bông|chú|cô|bức|tranh|hình|ảnh) )',
  },
  th: {
    politeOpeners: 'ใช่|งั้น|ช่วย|ฝาก|กรุณา|รบกวน|อย่าลืม',
    makeVerbs: 'ทำ|สร้าง|เขียน|เตรียม|วาด',
    wantPhrases: 'ขอ|อยากได้',
    determiners: 'ให้เรา|ให้ฉัน|เป็น',
    nounsByKind: {
      slides:
        '(?:สไลด์|พรีเซนเทชัน|พรีเซนต์|พรีเซน|พาวเวอร์พ้?อย(?:[ตท]์)?|งานนำเสนอ|ppt|powerpoint)(?:นำเสนอ|ส่ง(?:ครู|อาจารย์)| *\\d+ *หน้า)*',
      film: 'วิดีโอ|คลิป|หนังสั้น',
      research: 'รายงาน(?:ส่ง(?:ครู|อาจารย์)| *\\d+ *หน้า)*',
      picture: 'รูปภาพ|รูป|ภาพ',
    },
    // "ทำสไลด์ให้หน่อย เรื่องแมว", "ทำรายงานส่งครูเรื่องแมว"
    aboutPrepositions:
      '(?:(?:(?:ให้)?หน่อย|(?:ไป)?ส่ง(?:ครู|อาจารย์)|นำเสนอ|สั้นๆ) *)*(?:(?:เกี่ยวกับ)?(?:เรื่อง|หัวข้อ)|เกี่ยวกับ|(?=วิชา))(?!.*แล้ว)',
    verbsByKind: {
      research: 'ค้นคว้า(?:เรื่อง)?',
      picture:
        'วาด(?!(?:รูป|ภาพ)?(?:ฟรี|ต้อง|ใช้กี่|เสีย(?!ง)|สวย|เก่ง|ยาก|สนุก|เป็น|ได้|อยู่|ไม่|มา))(?:รูป|ภาพ)?|(?:ทำ|สร้าง|เจน|ขอ|อยากได้)(?:รูปภาพ|รูป(?!ภาพ)|ภาพ)(?!ได้|ฟรี|ต้อง|ใช้กี่|เป็นไหม|อะไร|ยังไง|อย่างไร|ไม่|หาย|เสีย|ด้วย|ที่|(?:ให้)?หน่อย)',
      film: '(?:ทำ|สร้าง|เจน|ขอ|อยากได้)(?:วิดีโอ|คลิป)(?!ได้|ฟรี|ต้อง|ใช้กี่|เป็นไหม|อะไร|ยังไง|อย่างไร|ไม่|หาย|เสีย|ด้วย|ที่|(?:ให้)?หน่อย)',
      // Not in "หายไปไหน", "หารกัน" or "หาดไหนสวย".
      search:
        '(?:ค้นหา|เสิร์ช|search|หา(?!ย|ไม่|ร[กคยเส]|ด[ไใทป]))(?: *ข้อมูล)?(?:(?:ให้)?หน่อยว่า|เลย$)?|ขอข้อมูล|อธิบาย(?!ไม่)',
    },
    statementWords: 'แล้ว|มาก|จัง|เมื่อวาน|เมื่อคืน',
    ambiguousPhrases:
      '^(?:ขอ|อยากได้)|(?:ทำ|สร้าง)ภาพ|ทำรูป|ก่อน|วิชา|เรื่อง(?:นี้|เดิม)|(?:วาด|รูป|ภาพ|คลิป|วิดีโอ|สไลด์|รายงาน|ค้นคว้า)(?:กับ|ทั้ง|ตั้งแต่|ตอน|ถึง|จน|ที่|บน|ไว้|เสร็จ|ลง|เล่น)',
  },
  ja: {
    sentenceEnd: 'verb',
    politeOpeners:
      'ね[えぇ]|すみません|じゃあ|次は|今度は|やっぱり?|(?:[^\\s、。]{1,4}の)?(?:学校|授業|発表)(?:で使う|用[のに])|(?:学校|授業|発表)の(?=スライド|発表用)|(?:はい|うん|ありがとう(?:ございます)?)(?=[\\s、。！])',
    makeVerbs: `(?:作って|作成して|生成して|書いて|描いて|かいて|まとめて|(?<=に)して)${japanesePlease}|お願い(?:します|できますか)?|ちょうだい|ください|作りたい(?:です|んだけど)?|(?:作れ|描け)(?:る|ますか)`,
    nounsByKind: {
      slides: 'スライド|プレゼン(?:資料)?|発表資料|パワポ',
      film: '動画|ビデオ|映像|ムービー',
      research: 'レポート',
      picture: '絵|似顔絵|イラスト|画像|ポスター|ロゴ|アイコン',
    },
    aboutPrepositions: 'についての?|に関する|のことを?|の|を|に',
    verbsByKind: {
      research: `(?:リサーチ|調査)して${japanesePlease}`,
      picture: `描いて${japanesePlease}`,
      search: `(?:検索して|探して|さがして|調べて|ググって|教えて|説明して|(?<=について)まとめて)${japanesePlease}|検索`,
    },
    statementWords:
      '誰か|(?:何[をの]|どんな)(?:絵|画像|動画|描)|^(?:絵|画像|動画)も|(?:なんで|何で|なぜ|どうして)(?:絵|画像|動画)を',
    ambiguousPhrases:
      'に.*(?:もらえる|ほしい)|(?<!て)(?:ちょうだい|ください)|作りたい|作れ|描け|[がでともに](?:絵|似顔絵|イラスト|画像|動画|スライド|プレゼン|レポート|ポスター)',
  },
  ko: {
    sentenceEnd: 'verb',
    politeOpeners:
      '(?:저기요?|혹시|그럼|이제|빨리|다시|하나만? 더|네|예|응|ㅇㅇ|좋아요?|고마워요?|감사합니다|(?:(?:학교|회사) )?(?:발표|과제|수업|학교)(?:용(?:으로)?|(?:에서?|할 때| ?때) 쓸))(?=[\\s,.!])',
    makeVerbs: `(?:만들어|써|그려|작성해|생성해|준비해|정리해|뽑아)${koreanPlease}|부탁(?:해요?|드려요|드립니다|합니다)[~ㅠㅜ^]*`,
    nounsByKind: {
      slides:
        '(?:(?:(?:학교|회사) )?발표 ?)?(?:슬라이드|피피티|ppt)|(?:(?:학교|회사) )?발표 ?자료|프[레리]젠테이션',
      film: '영상|비디오|동영상',
      research: '보고서|[레리]포트',
      picture: '그림|이미지|(?<!(?:^|\\s)[이그저] )사진|포스터|로고',
    },
    // As a particle, "을" follows consonants only: it is part of the word in "노을", "가을" and "마을".
    aboutPrepositions:
      '에 대한|에 대해서?|에 관한|에 관해서?|(?:을|를)? ?주제로|관련(?:된|해서)?|(?:(?<![가노마])을|를|으로|(?<=ppt|피티|이드|고서|포트|미지)로)(?: ?(?:좀|하나만?))?|좀|하나만?',
    verbsByKind: {
      research: `(?:조사|리서치|연구)해${koreanPlease}`,
      picture: `그려${koreanPlease}`,
      // "7시에 알려줘" and "비 오면 알려줘" ask for a reminder.
      search: `(?:검색해|찾아|알아|에 대해서? (?:알려|말해|얘기해|설명해)|설명해|(?<!(?:[에때면뒤]|[다라]고) ?)알려|(?<=.추천 ?(?:좀 ?)?)해)${koreanPlease}|검색|(?<=.추천 )좀`,
    },
    statementWords:
      '(?:뭐|뭘|무엇을|무슨|어떤)(?: 걸)? ?(?:그림|그려|이미지|사진|영상)|^(?:그림|이미지|사진|영상)도|^왜 (?:그림|이미지|사진|영상)[은을를]? 안 ',
    ambiguousPhrases: '^(?:우리 )?\\S*(?:가|(?:동생|딸|아들|남편|형|님|[남여]친)이)(?= )|^[나너]도|사진|부탁',
  },
  zh: {
    sentenceEnd: 'noun',
    politeOpeners:
      '请|麻烦你?|拜托你?|你?能不能|你?可不可以|你?可以|你?能|你会|你?帮(?:我们|我|忙)?|[给为](?:我们[班组]?|我|大家)|别忘了|现在|上网|那就?|再|好的?|行|嗯+|是的|(?:我们?)?(?:想要?|需?要)(?=[做画写])',
    makeVerbs:
      '做|制作|写|生成|创建|准备|设计|画|(?:我们?)?(?:想要?|需?要)|[来整弄搞](?=一?[个份张段部幅篇])',
    // "做个PPT，关于火山的"
    showVerbs: '做|制作|写|生成|准备|设计|画|来(?=一?[个份张])',
    determiners:
      '一?[个份张段部幅篇]|一[只条头匹座朵辆间棵]|一些|\\d+ ?[页秒字]的?|(?:简单|简短|好看|漂亮)的',
    nounsByKind: {
      slides:
        '(?:\\d+ ?页的?)?(?:幻灯片|演示文稿|ppt|课件)(?:[，,\\s]*(?:\\d+ ?页|(?!关于|有关|介绍|讲|主题|题目)[^，,]{1,8}(?<!作)[用交]的?))?',
      film: '(?:\\d+ ?秒的?)?(?:短?视频|短片|影片|动画)',
      research: '(?:研究|调研|分析)?报告|论文|作文',
      picture: '图片|图像|图画|海报|插画|头像|壁纸|表情包|logo|画|图',
    },
    aboutPrepositions: '关于|介绍|有关|讲|(?:主题|题目|内容)是|：',
    verbsByKind: {
      research: '(?:研究|调研|调查)一?下',
      // "画得真好" is praise, "画重点" means "here's the key point", and "画饼" means making empty promises. "画一张图要多少积分" asks
      // for the price.
      picture:
        '(?!.*积分)(?:画一?[个张幅]$|画[只个张幅条座朵辆间棵匹]|画出|生成一?[张幅]|画一?下|画(?![得的画风面质廊展饼完过不]|重点|图：))',
      search:
        '搜索(?:一下)?|(?:[搜查找]|百度)一?下|(?:搜搜|查查|找找)看?|[搜查](?![理到不完过])|找(?=一?[家个]|附近)|介绍一?下(?!，)|讲讲|科普一?下',
    },
    statementWords: '了|很|真|太|好难',
    ambiguousPhrases:
      '^你会|^(?:我们?)?(?:想要?|需?要)|^[来整弄搞]|(?:研究|调研|调查)一?下|画(?!出|一?[张幅只条头匹座朵辆间棵]|一些)',
  },
}
