import { getDefaults, Lexer, type Links, type Token, Tokenizer, type Tokens } from 'marked'
import { findLeadingUrl } from '../../core/format/findUrls'
import { type EmphasisPair, matchEmphasisMarks } from '../../core/format/matchEmphasisMarks'

/** The reference links of a whole Markdown text, such as "[the map][1]", for parsing it in parts. */
export interface LinkReferences {
  /** All texts in brackets, in lower case. Any of them may be the label of a link. */
  usedLabels: ReadonlySet<string>
  definitions: Links
}

/** Markdown lexer with special rules for what the assistant writes in its languages. */
export class AnswerLexer extends Lexer {
  constructor({ usedLabels, definitions }: LinkReferences) {
    super({ ...getDefaults(), tokenizer: new AnswerTokenizer(usedLabels), extensions })
    Object.assign(this.tokens.links, definitions)
  }
}

/**
 * Finds the definitions of reference links, such as "[1]: https://…". They are mostly at the end of the text, sometimes
 * in a list. In the middle of a line, "[1]:" is a link followed by a colon.
 */
export function parseLinkReferences(text: string): LinkReferences {
  const definitions: string[] = []
  // A definition's own label doesn't count as used.
  const textWithoutDefinedLabels = text.replace(
    /^[ \t]*(?:(?:[-*+]|\d+[.)])[ \t]+)?(\[[^\]\n]+\]:)(.*)$/gm,
    (_, label: string, url: string) => {
      definitions.push(label + url)
      return url
    },
  )
  const usedLabels = new Set(
    Array.from(textWithoutDefinedLabels.matchAll(/\[([^[\]]+)\]/g), ([, label]) =>
      label!.trim().replace(/\s+/g, ' ').toLowerCase(),
    ),
  )
  const lexer = new AnswerLexer({ usedLabels, definitions: {} })
  lexer.lex(definitions.join('\n\n'))
  return { usedLabels, definitions: lexer.tokens.links }
}

class AnswerTokenizer extends Tokenizer {
  private readonly pairsByText = new Map<string, ReadonlyMap<number, EmphasisPair>>()

  constructor(private readonly usedLabels: ReadonlySet<string>) {
    super()
  }

  /** Accepts only definitions with a URL and a label that is used elsewhere. "[Anna]: yes" is part of a dialogue. */
  override def(text: string) {
    // Definitions in a list stay visible, as a list of sources.
    const definition = this.lexer.state.top ? super.def(text) : undefined
    const isLinkDefinition =
      definition && this.usedLabels.has(definition.tag) && /^(https?:|mailto:|tel:|\/)/i.test(definition.href)
    return isLinkDefinition ? definition : undefined
  }

  /** Parses a line that starts with `<br>` as a line break and text instead of an HTML block. */
  override html(text: string) {
    return lineBreakTag.test(text.trimStart()) ? undefined : super.html(text)
  }

  /** Numbers with three or more digits don't start a list: "1945." is the end of a sentence. */
  override list(text: string) {
    return /^ {0,3}\d{3}/.test(text) ? undefined : super.list(text)
  }

  override link(text: string) {
    return keepCitationBrackets(super.link(text))
  }

  /** Parses "[1][2]" as two citations instead of one link with the text "1". */
  override reflink(text: string, links: Links) {
    const [citation] = /^\[\^?\d{1,3}\]/.exec(text) ?? []
    return keepCitationBrackets(super.reflink(citation ?? text, links))
  }

  /**
   * Finds bold, italic and strikethrough text by the rules of `matchEmphasisMarks`, not those of Markdown. `masked` is
   * the whole text with its links and code blanked out, `text` is the part that hasn't been parsed yet.
   */
  override emStrong(text: string, masked: string) {
    const start = masked.length - text.length
    const pair = this.emphasisPairsIn(masked).get(start)
    if (!pair) return undefined
    const type = emphasisTypes[pair.mark]
    const { length } = pair.mark
    const content = text.slice(length, pair.end - start)
    const raw = text.slice(0, pair.end - start + length)
    return { type, raw, text: content, tokens: this.lexer.inlineTokens(content) } as Tokens.Em | Tokens.Strong
  }

  /** Disabled, because `emStrong` handles strikethrough text. */
  override del() {
    return undefined
  }

  private emphasisPairsIn(text: string) {
    const pairs =
      this.pairsByText.get(text) ?? new Map(matchEmphasisMarks(text).pairs.map((pair) => [pair.start, pair]))
    this.pairsByText.set(text, pairs)
    return pairs
  }
}

const emphasisTypes: Record<string, 'em' | 'strong' | 'del'> = {
  '*': 'em',
  _: 'em',
  '**': 'strong',
  __: 'strong',
  '~~': 'del',
}

/** Keeps the brackets of numbered citations. Without them, "in 1937[1]" would read "in 19371". */
function keepCitationBrackets<T extends Token | undefined>(token: T): T {
  const [, number] = /^\^?(\d{1,3})$/.exec(token?.type === 'link' ? token.text : '') ?? []
  if (!number) return token
  const text = `[${number}]`
  return { ...token!, tokens: [{ type: 'text', raw: text, text }] }
}

const lineBreakTag = /^<br\s*\/?>\n?/i

const extensions = {
  renderers: {},
  childTokens: {},
  /**
   * Finds the next URL. Searches only up to the next special character, where the text token ends anyway, to avoid
   * quadratic time in texts with thousands of them.
   */
  startInline: [(text: string) => /^[^\\<![`*~_]*?(?=https?:|www\.)/i.exec(text)?.[0].length],
  inline: [
    (text: string): Tokens.Br | undefined => {
      const [raw] = lineBreakTag.exec(text) ?? []
      return raw ? { type: 'br', raw } : undefined
    },
    /** Shows "[the map][1]" as "the map" until its definition has been streamed. "list[i][1]" stays as it is. */
    function (this: { lexer: Lexer }, text: string, before: Token[]): Tokens.Escape | undefined {
      const [raw, content, label] = /^\[([^[\]]*[^[\]\d][^[\]]*)\]\[(\^?\d{1,3})\]/.exec(text) ?? []
      if (!raw || this.lexer.tokens.links[label!]) return undefined
      const isArrayIndex = /\w$/.test(before.at(-1)?.raw ?? '')
      return isArrayIndex ? undefined : { type: 'escape', raw, text: content! }
    },
    /** Recognizes URLs by the same rules as in members' messages. */
    function (this: { lexer: Lexer }, text: string): Tokens.Link | undefined {
      const link = this.lexer.state.inLink ? undefined : findLeadingUrl(text)
      if (!link) return undefined
      const { text: url, href } = link
      return {
        type: 'link',
        raw: url,
        href,
        text: url,
        tokens: [{ type: 'text', raw: url, text: url }],
      }
    },
  ],
}
