import type { Token } from 'marked'
import { completed, withoutBegunLine } from '../../core/format/completed'
import { AnswerLexer, type LinkTargets, linkTargets } from './AnswerLexer'

// The browser prepares a pattern when it is first used, and the first answer would wait for dozens of them.
globalThis.requestIdleCallback?.(() => lex('**a** `b`\n\n- c\n\n> d', linkTargets('')))

/**
 * The paragraphs, lists and tables of a Markdown text. While the text grows at its end, only its last block is read
 * again: all others stay the same objects, which a view need not draw again.
 */
export class MarkdownBlocks {
  private text = ''
  private isGrowing = false
  private blocks: readonly Token[] = []
  private links = '{}'

  /** Of a `whole` that is shown in parts, `source` is the beginning. One that is growing is read as it will be meant. */
  read(source: string, isGrowing = false, whole = source): readonly Token[] {
    const text = source.replaceAll('\r\n', '\n')
    const targets = linkTargets(whole)
    const links = JSON.stringify(targets.links)
    if (links !== this.links) this.leadTo(targets)
    else if (text === this.text && isGrowing === this.isGrowing) return this.blocks
    // What was taken for a whole text may have ended with "2", which now begins an item of the list above.
    const isSettled = text === this.text || (this.isGrowing && text.startsWith(this.text))
    const settled = isSettled ? this.blocks.slice(0, -1) : []
    const length = settled.reduce((sum, { raw }) => sum + raw.length, 0)
    this.links = links
    this.text = text
    this.isGrowing = isGrowing
    const read = isGrowing ? growingBlocks : lex
    this.blocks = [...settled, ...read(text.slice(length), targets)]
    return this.blocks
  }

  /** Blocks without a bracket stay as they are. */
  private leadTo(targets: LinkTargets): void {
    this.blocks = this.blocks.flatMap((block) =>
      block.raw.includes('[') ? lex(block.raw, targets) : [block],
    )
  }
}

function growingBlocks(text: string, targets: LinkTargets): Token[] {
  const blocks = lex(withoutBegunLine(text), targets)
  const last = blocks.pop()
  if (!last) return blocks
  const end = completed(last.raw)
  return [...blocks, ...(end === last.raw ? [last] : lex(end, targets))]
}

/** Blank lines belong to the block before them, so that the blocks together are the text. */
function lex(text: string, targets: LinkTargets): Token[] {
  const blocks: Token[] = []
  for (const token of tokensIn(text, targets)) {
    const last = blocks.at(-1)
    if (token.type === 'space' && last) last.raw += token.raw
    else blocks.push(token)
  }
  return blocks
}

function tokensIn(text: string, targets: LinkTargets): Token[] {
  try {
    return new AnswerLexer(targets).lex(text)
  } catch {
    // Thousands of marks within each other.
    return [{ type: 'text', raw: text, text }]
  }
}
