import type { Links, Token } from 'marked'
import { AnswerLexer } from './AnswerLexer'
import { completed } from './completed'

// The browser prepares a pattern when it is first used, and the first answer would wait for dozens of them.
globalThis.requestIdleCallback?.(() => new AnswerLexer().lex('**a** `b`\n\n- c\n\n> d'))

/**
 * The paragraphs, lists and tables of a Markdown text. While the text grows at its end, only its last block is read
 * again: all others stay the same objects, which a view need not draw again.
 */
export class MarkdownBlocks {
  private text = ''
  private isGrowing = false
  private blocks: readonly Token[] = []
  /** The lines that say where "[a link][1]" leads. They mostly stand at the end. */
  private targets = ''

  /** Of a `whole` that is shown in parts, `source` is the beginning. One that is growing is read as it will be meant. */
  read(source: string, isGrowing = false, whole = source): readonly Token[] {
    const text = source.replaceAll('\r\n', '\n')
    const targets = whole.match(target)?.join('\n\n') ?? ''
    if (targets !== this.targets) this.leadTo(targets)
    else if (text === this.text && isGrowing === this.isGrowing) return this.blocks
    const settled = text.startsWith(this.text) ? this.blocks.slice(0, -1) : []
    const length = settled.reduce((sum, { raw }) => sum + raw.length, 0)
    this.text = text
    this.isGrowing = isGrowing
    const read = isGrowing ? growingBlocks : lex
    this.blocks = [...settled, ...read(text.slice(length), linksIn(targets))]
    return this.blocks
  }

  /** Blocks without a bracket stay as they are. */
  private leadTo(targets: string): void {
    this.targets = targets
    const links = linksIn(targets)
    this.blocks = this.blocks.flatMap((block) => (block.raw.includes('[') ? lex(block.raw, links) : [block]))
  }
}

const target = /^ {0,3}\[[^\]\n]+\]:.*$/gm

function linksIn(targets: string): Links {
  const lexer = new AnswerLexer()
  if (targets) lexer.lex(targets)
  return lexer.tokens.links
}

function growingBlocks(text: string, links: Links): Token[] {
  const blocks = lex(text, links)
  const last = blocks.pop()
  if (!last) return blocks
  const end = completed(last.raw)
  return [...blocks, ...(end === last.raw ? [last] : lex(end, links))]
}

/** Blank lines belong to the block before them, so that the blocks together are the text. */
function lex(text: string, links: Links): Token[] {
  const blocks: Token[] = []
  for (const token of tokensIn(text, links)) {
    const last = blocks.at(-1)
    if (token.type === 'space' && last) last.raw += token.raw
    else blocks.push(token)
  }
  return blocks
}

function tokensIn(text: string, links: Links): Token[] {
  try {
    return new AnswerLexer(links).lex(text)
  } catch {
    // Thousands of marks within each other.
    return [{ type: 'text', raw: text, text }]
  }
}
