import { getDefaults, Hooks, Lexer, type Links, Tokenizer, type Tokens } from 'marked'
import { webAddressAtStart } from '../../core/format/webAddresses'
import { part, withoutOtherStars } from '../../core/format/withoutOtherStars'

/** Where the links of a text lead, also for whoever reads only a part of it. */
export interface LinkTargets {
  /** What stands in brackets, and may be a link by that. */
  labels: ReadonlySet<string>
  links: Links
}

/** Reads Markdown as the assistant means it, in all languages that it writes. */
export class AnswerLexer extends Lexer {
  constructor({ labels, links }: LinkTargets) {
    super({ ...getDefaults(), tokenizer: new AnswerTokenizer(labels), hooks, extensions })
    Object.assign(this.tokens.links, links)
  }
}

/** The lines that say where "[a link][1]" leads mostly stand at the end. */
export function linkTargets(text: string): LinkTargets {
  const labels = new Set(
    Array.from(text.matchAll(/\[([^[\]]+)\](?!:)/g), ([, label]) =>
      label!.trim().replace(/\s+/g, ' ').toLowerCase(),
    ),
  )
  const lexer = new AnswerLexer({ labels, links: {} })
  lexer.lex(text.match(/^ {0,3}\[[^\]\n]+\]:.*$/gm)?.join('\n\n') ?? '')
  return { labels, links: lexer.tokens.links }
}

/** In letters. Nobody emphasises more; to search the rest of a long text for the end of each star took minutes. */
const longestEmphasis = 2000

class AnswerTokenizer extends Tokenizer {
  constructor(private readonly labels: ReadonlySet<string>) {
    super()
  }

  /** Only what leads somewhere, and from somewhere, is the target of a link; "[Anna]: yes" is somebody's answer. */
  override def(text: string) {
    const target = super.def(text)
    const leads = target && this.labels.has(target.tag) && /^(https?:|mailto:|tel:|\/)/i.test(target.href)
    return leads ? target : undefined
  }

  /** A line break that begins a line is still one, and the words behind it are no HTML. */
  override html(text: string) {
    return lineBreak.test(text.trimStart()) ? undefined : super.html(text)
  }

  /** "1945." is a year, and the end of a sentence. */
  override list(text: string) {
    return /^ {0,3}\d{3}/.test(text) ? undefined : super.list(text)
  }

  override emStrong(text: string, masked: string, before = '') {
    const start = masked.length - text.length
    if (masked[start] !== text[0]) return undefined
    // With the stars right before it.
    const near = masked.slice(Math.max(0, start - 9), start + longestEmphasis)
    const isBesideLetter = before !== '*' && /^\*+a/.test(masked.slice(start, start + 9))
    return super.emStrong(text.slice(0, longestEmphasis), near, isBesideLetter ? '' : before)
  }

  override del(text: string, masked: string, before = '') {
    const isBesideLetter = masked.startsWith('~~a', masked.length - text.length)
    return super.del(text, masked, isBesideLetter ? '' : before)
  }
}

const lineBreak = /^<br\s*\/?>\n?/i

/** Marks with their words. Only as pairs do they tell which signs lie within, as in "**（a）**：**b**". */
const pairs = new RegExp(
  `(?<!\\*)(\\*\\*+|(?<!${part})\\*|~~)(?![\\s*])([^]{1,${longestEmphasis}}?)(?<![\\s*])\\1(?!\\*)`,
  'gu',
)
/** Before "(" nothing ends, as in "f(*a), g(*b)". */
const signAtEnd = /^(?![*_~])[\p{P}\p{S}]|(?![*_~\p{Ps}])[\p{P}\p{S}]$/gu

const hide = (signs: string) => 'a'.repeat(signs.length)

const withoutSigns = (text: string): string =>
  text.replace(
    pairs,
    (_, marks: string, words: string) => marks + withoutSigns(words).replace(signAtEnd, hide) + marks,
  )

/**
 * In what is searched for emphasis, a letter stands for whatever would mislead: other stars, the "~" of a range, as in
 * "10~15", and the signs at both ends of marked words, as in "**时间：**10点".
 */
const hooks = Object.assign(new Hooks(), {
  emStrongMask: (text: string) => withoutSigns(withoutOtherStars(text).replace(/(?<!~)~(?!~)/g, hide)),
})

const extensions = {
  renderers: {},
  childTokens: {},
  startInline: [(text: string) => text.search(/https?:|www\./i)],
  inline: [
    (text: string): Tokens.Br | undefined => {
      const [raw] = lineBreak.exec(text) ?? []
      return raw ? { type: 'br', raw } : undefined
    },
    /** An address leads where it does in a message by somebody else. */
    function (this: { lexer: Lexer }, text: string): Tokens.Link | undefined {
      const found = this.lexer.state.inLink ? undefined : webAddressAtStart(text)
      if (!found) return undefined
      const { address, href } = found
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
