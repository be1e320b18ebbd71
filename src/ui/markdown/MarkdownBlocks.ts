import { Lexer, type Token } from 'marked'
import { completed } from './completed'

/**
 * The paragraphs, lists and tables of a Markdown text. While the text grows at its end, only its last block is read
 * again: all others stay the same objects, which a view need not draw again.
 */
export class MarkdownBlocks {
  private text = ''
  private blocks: readonly Token[] = []

  read(source: string): readonly Token[] {
    const text = source.replaceAll('\r\n', '\n')
    if (text === this.text) return this.blocks
    const settled = text.startsWith(this.text) ? this.blocks.slice(0, -1) : []
    const length = settled.reduce((sum, { raw }) => sum + raw.length, 0)
    this.text = text
    this.blocks = [...settled, ...blocksIn(text.slice(length))]
    return this.blocks
  }
}

function blocksIn(text: string): Token[] {
  const blocks = lex(text)
  const last = blocks.pop()
  if (!last) return blocks
  const end = completed(last.raw)
  return [...blocks, ...(end === last.raw ? [last] : lex(end))]
}

/** Blank lines belong to the block before them, so that the blocks together are the text. */
function lex(text: string): Token[] {
  const blocks: Token[] = []
  for (const token of tokensIn(text)) {
    const last = blocks.at(-1)
    if (token.type === 'space' && last) last.raw += token.raw
    else blocks.push(token)
  }
  return blocks
}

function tokensIn(text: string): Token[] {
  try {
    return Lexer.lex(text)
  } catch {
    // Thousands of marks within each other.
    return [{ type: 'text', raw: text, text }]
  }
}
