import type { Token } from 'marked'
import { completePartialMarkdown, trimPartialBlockMarker } from '../../core/format/completePartialMarkdown'
import { AnswerLexer, type LinkReferences, parseLinkReferences } from './AnswerLexer'

// Warms up the lexer: browsers compile regular expressions on first use, and the first answer would wait for dozens.
globalThis.requestIdleCallback?.(() => parseBlocks('**a** `b`\n\n- c\n\n> d', parseLinkReferences('')))

/**
 * Parses Markdown into blocks, such as paragraphs, lists and tables. While a text is streaming, only its last block is
 * parsed again. All others stay the same objects, so that memoized components don't rerender.
 */
export class IncrementalMarkdownParser {
  private text = ''
  private isStreaming = false
  private blocks: readonly Token[] = []
  private definitionsJson = '{}'

  /**
   * `source` may be just the beginning of `fullText`, which contains the link definitions. Completes partial Markdown at
   * the end of a text that is still streaming.
   */
  parse(source: string, isStreaming = false, fullText = source): readonly Token[] {
    const text = source.replaceAll('\r\n', '\n')
    const references = parseLinkReferences(fullText)
    const definitionsJson = JSON.stringify(references.definitions)
    const haveDefinitionsChanged = definitionsJson !== this.definitionsJson
    const isUnchanged = !haveDefinitionsChanged && text === this.text && isStreaming === this.isStreaming
    if (isUnchanged) return this.blocks
    if (haveDefinitionsChanged) this.reparseLinks(references)
    // A text that seemed complete but grew must be parsed again: "2" at its end was a paragraph, but may now turn out to
    // continue the list above.
    const canReuseBlocks = text === this.text || (this.isStreaming && text.startsWith(this.text))
    const reusedBlocks = canReuseBlocks ? this.blocks.slice(0, -1) : []
    const reusedLength = reusedBlocks.reduce((sum, { raw }) => sum + raw.length, 0)
    this.definitionsJson = definitionsJson
    this.text = text
    this.isStreaming = isStreaming
    const parseRest = isStreaming ? parseStreamingBlocks : parseBlocks
    this.blocks = [...reusedBlocks, ...parseRest(text.slice(reusedLength), references)]
    return this.blocks
  }

  /** Parses the blocks that may contain reference links again. Those without brackets stay the same objects. */
  private reparseLinks(references: LinkReferences): void {
    this.blocks = this.blocks.flatMap((block) =>
      block.raw.includes('[') ? parseBlocks(block.raw, references) : [block],
    )
  }
}

function parseStreamingBlocks(text: string, references: LinkReferences): Token[] {
  const blocks = parseBlocks(trimPartialBlockMarker(text), references)
  const last = blocks.pop()
  if (!last) return blocks
  const completed = completePartialMarkdown(last.raw)
  return [...blocks, ...(completed === last.raw ? [last] : parseBlocks(completed, references))]
}

/** Adds blank lines to the block before them, so that the `raw` texts of all blocks add up to the whole text. */
function parseBlocks(text: string, references: LinkReferences): Token[] {
  const blocks: Token[] = []
  for (const token of tokenize(text, references)) {
    const last = blocks.at(-1)
    if (token.type === 'space' && last) last.raw += token.raw
    else blocks.push(token)
  }
  return blocks
}

function tokenize(text: string, references: LinkReferences): Token[] {
  try {
    return new AnswerLexer(references).lex(text)
  } catch {
    // Thousands of nested marks overflow the stack.
    return [{ type: 'text', raw: text, text }]
  }
}
