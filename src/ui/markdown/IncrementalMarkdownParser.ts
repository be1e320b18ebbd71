import type { Token } from 'marked'
import { completePartialMarkdown, trimPartialLine } from '../../core/format/completePartialMarkdown'
import { AnswerLexer, type LinkReferences, parseLinkReferences } from './AnswerLexer'

// The browser prepares a pattern when it is first used, and the first answer would wait for dozens of them.
globalThis.requestIdleCallback?.(() => parseBlocks('**a** `b`\n\n- c\n\n> d', parseLinkReferences('')))

/**
 * The paragraphs, lists and tables of a Markdown text. While the text grows at its end, only its last block is read
 * again: all others stay the same objects, which a view need not draw again.
 */
export class IncrementalMarkdownParser {
  private text = ''
  private isStreaming = false
  private blocks: readonly Token[] = []
  private definitionsJson = '{}'

  /** Of a `whole` that is shown in parts, `source` is the beginning. One that is growing is read as it will be meant. */
  parse(source: string, isGrowing = false, whole = source): readonly Token[] {
    const text = source.replaceAll('\r\n', '\n')
    const targets = parseLinkReferences(whole)
    const links = JSON.stringify(targets.definitions)
    if (links !== this.definitionsJson) this.reparseLinks(targets)
    else if (text === this.text && isGrowing === this.isStreaming) return this.blocks
    // What was taken for a whole text may have ended with "2", which now begins an item of the list above.
    const isSettled = text === this.text || (this.isStreaming && text.startsWith(this.text))
    const settled = isSettled ? this.blocks.slice(0, -1) : []
    const length = settled.reduce((sum, { raw }) => sum + raw.length, 0)
    this.definitionsJson = links
    this.text = text
    this.isStreaming = isGrowing
    const read = isGrowing ? parseStreamingBlocks : parseBlocks
    this.blocks = [...settled, ...read(text.slice(length), targets)]
    return this.blocks
  }

  /** Blocks without a bracket stay as they are. */
  private reparseLinks(targets: LinkReferences): void {
    this.blocks = this.blocks.flatMap((block) =>
      block.raw.includes('[') ? parseBlocks(block.raw, targets) : [block],
    )
  }
}

function parseStreamingBlocks(text: string, targets: LinkReferences): Token[] {
  const blocks = parseBlocks(trimPartialLine(text), targets)
  const last = blocks.pop()
  if (!last) return blocks
  const end = completePartialMarkdown(last.raw)
  return [...blocks, ...(end === last.raw ? [last] : parseBlocks(end, targets))]
}

/** Blank lines belong to the block before them, so that the blocks together are the text. */
function parseBlocks(text: string, targets: LinkReferences): Token[] {
  const blocks: Token[] = []
  for (const token of tokenize(text, targets)) {
    const last = blocks.at(-1)
    if (token.type === 'space' && last) last.raw += token.raw
    else blocks.push(token)
  }
  return blocks
}

function tokenize(text: string, targets: LinkReferences): Token[] {
  try {
    return new AnswerLexer(targets).lex(text)
  } catch {
    // Thousands of marks within each other.
    return [{ type: 'text', raw: text, text }]
  }
}
