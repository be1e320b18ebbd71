import { getDefaults, Lexer, type Links, type Token, Tokenizer, type Tokens } from 'marked'
import { findLeadingUrl } from '../../core/format/findUrls'
import { type EmphasisPair, matchEmphasisMarks } from '../../core/format/matchEmphasisMarks'

/** Where the links of a text lead, also for whoever reads only a part of it. */
export interface LinkReferences {
  /** What stands in brackets, and may be a link by that. */
  usedLabels: ReadonlySet<string>
  definitions: Links
}

/** Reads Markdown as the assistant means it, in all languages that it writes. */
export class AnswerLexer extends Lexer {
  constructor({ usedLabels, definitions }: LinkReferences) {
    super({ ...getDefaults(), tokenizer: new AnswerTokenizer(usedLabels), extensions })
    Object.assign(this.tokens.links, definitions)
  }
}

/**
 * The lines that say where "[a link][1]" leads mostly stand at the end, some of them as a list. Within a
 * line, "[1]:" is a link before a colon.
 */
export function parseLinkReferences(text: string): LinkReferences {
  const targets: string[] = []
  const uses = text.replace(
    /^[ \t]*(?:(?:[-*+]|\d+[.)])[ \t]+)?(\[[^\]\n]+\]:)(.*)$/gm,
    (_, label: string, target: string) => {
      targets.push(label + target)
      return target
    },
  )
  const usedLabels = new Set(
    Array.from(uses.matchAll(/\[([^[\]]+)\]/g), ([, label]) =>
      label!.trim().replace(/\s+/g, ' ').toLowerCase(),
    ),
  )
  const lexer = new AnswerLexer({ usedLabels, definitions: {} })
  lexer.lex(targets.join('\n\n'))
  return { usedLabels, definitions: lexer.tokens.links }
}

class AnswerTokenizer extends Tokenizer {
  private readonly pairsByText = new Map<string, ReadonlyMap<number, EmphasisPair>>()

  constructor(private readonly usedLabels: ReadonlySet<string>) {
    super()
  }

  /** Only what leads somewhere, and from somewhere, is the target of a link; "[Anna]: yes" is somebody's answer. */
  override def(text: string) {
    // A list of targets is there to be read.
    const target = this.lexer.state.top ? super.def(text) : undefined
    const leads = target && this.usedLabels.has(target.tag) && /^(https?:|mailto:|tel:|\/)/i.test(target.href)
    return leads ? target : undefined
  }

  /** A line break that begins a line is still one, and the words behind it are no HTML. */
  override html(text: string) {
    return lineBreakTag.test(text.trimStart()) ? undefined : super.html(text)
  }

  /** "1945." is a year, and the end of a sentence. */
  override list(text: string) {
    return /^ {0,3}\d{3}/.test(text) ? undefined : super.list(text)
  }

  override link(text: string) {
    return keepCitationBrackets(super.link(text))
  }

  /** "[1][2]" are two sources. */
  override reflink(text: string, links: Links) {
    const [source] = /^\[\^?\d{1,3}\]/.exec(text) ?? []
    return keepCitationBrackets(super.reflink(source ?? text, links))
  }

  /** Where a pair of marks begins, all that lies between them is stressed. */
  override emStrong(text: string, masked: string) {
    const start = masked.length - text.length
    const pair = this.emphasisPairsIn(masked).get(start)
    if (!pair) return undefined
    const type = emphasisTypes[pair.mark]
    const { length } = pair.mark
    const words = text.slice(length, pair.end - start)
    const raw = text.slice(0, pair.end - start + length)
    return { type, raw, text: words, tokens: this.lexer.inlineTokens(words) } as Tokens.Em | Tokens.Strong
  }

  /** See `emStrong`. */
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

/** The number of a source keeps them: "in 1937[1]" would read "in 19371". */
function keepCitationBrackets<T extends Token | undefined>(token: T): T {
  const [, number] = /^\^?(\d{1,3})$/.exec(token?.type === 'link' ? token.text : '') ?? []
  const text = `[${number}]`
  return number ? { ...token!, tokens: [{ type: 'text', raw: text, text }] } : token
}

const lineBreakTag = /^<br\s*\/?>\n?/i

const extensions = {
  renderers: {},
  childTokens: {},
  /** Only up to the next mark: the text ends there anyway, and may have thousands of them. */
  startInline: [(text: string) => /^[^\\<![`*~_]*?(?=https?:|www\.)/i.exec(text)?.[0].length],
  inline: [
    (text: string): Tokens.Br | undefined => {
      const [raw] = lineBreakTag.exec(text) ?? []
      return raw ? { type: 'br', raw } : undefined
    },
    /** Until its target comes, last of all, "[the map][1]" reads "the map", but "list[i][1]" as it is. */
    function (this: { lexer: Lexer }, text: string, before: Token[]): Tokens.Escape | undefined {
      const [raw, words, target] = /^\[([^[\]]*[^[\]\d][^[\]]*)\]\[(\^?\d{1,3})\]/.exec(text) ?? []
      if (!raw || this.lexer.tokens.links[target!] || /\w$/.test(before.at(-1)?.raw ?? '')) return undefined
      return { type: 'escape', raw, text: words! }
    },
    /** An address leads where it does in a message by somebody else. */
    function (this: { lexer: Lexer }, text: string): Tokens.Link | undefined {
      const found = this.lexer.state.inLink ? undefined : findLeadingUrl(text)
      if (!found) return undefined
      const { text: address, href } = found
      return {
        type: 'link',
        raw: address,
        href,
        text: address,
        tokens: [{ type: 'text', raw: address, text: address }],
      }
    },
  ],
}
