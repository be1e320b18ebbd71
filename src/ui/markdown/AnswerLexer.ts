import { getDefaults, Hooks, Lexer, type Links, Tokenizer, type Tokens } from 'marked'
import { joins } from '../../core/format/joins'
import { webAddresses } from '../../core/format/webAddresses'

/** Reads Markdown as the assistant means it, in all languages that it writes. */
export class AnswerLexer extends Lexer {
  /** Of the `links`, targets stand elsewhere in the text. */
  constructor(links?: Links) {
    super({ ...getDefaults(), tokenizer: new AnswerTokenizer(), hooks, extensions })
    Object.assign(this.tokens.links, links)
  }
}

class AnswerTokenizer extends Tokenizer {
  /** Only what leads somewhere is the target of a link; "[Anna]: yes" is somebody's answer. */
  override def(text: string) {
    const target = super.def(text)
    return target && /^(https?:|mailto:|tel:|\/)/i.test(target.href) ? target : undefined
  }

  /** A line break that begins a line is still one, and the words behind it are no HTML. */
  override html(text: string) {
    return lineBreak.test(text.trimStart()) ? undefined : super.html(text)
  }

  /** Where no blanks are written, bold words may begin with a bracket right behind others. */
  override emStrong(text: string, masked: string, before = '') {
    return super.emStrong(text, masked, text.startsWith('*') && joins.test(before) ? '' : before)
  }
}

const lineBreak = /^<br\s*\/?>\n?/i

const besideWords = new RegExp(
  `(?![*_~])[\\p{P}\\p{S}](?=\\*+${joins.source})|(?<=${joins.source}\\*+)(?![*_~])[\\p{P}\\p{S}]`,
  'gu',
)

/**
 * In what is searched for the ends of emphasis, a letter stands for each sign that would hide one from a language
 * without blanks, as in "**注意：**请", and for the "~" of a range, as in "10~15".
 */
const hooks = Object.assign(new Hooks(), {
  emStrongMask: (text: string) =>
    text.replace(besideWords, (sign) => 'a'.repeat(sign.length)).replace(/(?<!~)~(?!~)/g, 'a'),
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
      if (this.lexer.state.inLink || !/^(https?:|www\.)/i.test(text)) return undefined
      const { start, address, href } = webAddresses(text).next().value ?? {}
      if (start !== 0) return undefined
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
