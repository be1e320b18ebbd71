import { matchEmphasisMarks } from './matchEmphasisMarks'

/**
 * Completes the last block of a Markdown text that is still streaming. Bold text is bold before its closing mark
 * arrives, incomplete images and link targets are hidden, and the first line of a table already makes a table.
 */
export function completePartialMarkdown(block: string): string {
  const isWithinCode = block.split('```').length % 2 === 0
  if (isWithinCode) return block
  // "| Name", but not "|x| < 3"
  const [, columns] = /^\|(?=[ \t]|.*\|\s*$)(.+?)\|?\s*$/.exec(block) ?? []
  if (columns) return `|${columns}|\n|${columns.replace(/[^|]+/g, '-')}|`
  const text = block
    // "[1]: https://exa"
    .replace(/(^|\n) {0,3}\[[^\]\n]+\]:[ \t]*\S*(?:[ \t]+".*)?$/, '')
    // "![the map](https://exa"
    .replace(/!\[[^[\]]*(?:\](?:\([^)]*)?)?$/, '')
    .replace(partialLinkTarget, linkText)
    // "[the map", but not "list[0"
    .replace(/(?<![\w\]])\[((?:[^[\]]|\[[^[\]]*\])*)(?:\](?:\[[^\]]*)?)?$/, linkText)
    // A backslash whose escaped character hasn't arrived yet.
    .replace(/(?<!\\)\\(?=\s*$)/, '')
  return closeOpenMarks(text)
}

/** "[the map](https://exa", "[the map](https://example.com/a_(b) "On" */
const partialLinkTarget =
  /\[((?:[^[\]]|\[[^[\]]*\])+)\]\((?:[^[()\s]|\([^[()\s]*(?:\)|$))*(?:\s+(?:"[^"]*"?)?)?$/

/** Source numbers ("[1]", "[^1]") and checkboxes aren't links, so they keep their brackets. */
const linkText = (whole: string, label: string) =>
  /^(?:\^\d*|\d+|[ x])$/i.test(label) ? whole.replace(/\(.*$/s, '') : label

/** Emphasis can't span list items, table rows or paragraphs. */
const blockBoundary = /\n(?=[ \t>]*(?:\n|\||(?:[-*+]|\d+[.)])[ \t]))/

/** Adds the closing marks that are missing in the last block, or in the last cell of a table row. */
function closeOpenMarks(text: string): string {
  const trimmed = text.trimEnd()
  const lastBlock = trimmed.split(blockBoundary).at(-1)!
  const start =
    trimmed.length - lastBlock.length + (/^\s*\|/.test(lastBlock) ? lastBlock.lastIndexOf('|') : 0)
  let shown = trimmed
  // A set, because only the last of several identical marks is open. The others are literal characters.
  const missing = new Set<string>()
  const { openMarks } = matchEmphasisMarks(trimmed.slice(start), { isStreaming: true })
  for (const { mark, start: offset } of openMarks.toReversed()) {
    const isAtEnd = start + offset + mark.length === shown.length
    // Nothing follows the mark yet, so hide it.
    if (isAtEnd) shown = shown.slice(0, start + offset).trimEnd()
    else missing.add(mark)
  }
  return shown + [...missing].join('') + text.slice(trimmed.length)
}

/**
 * A last line that may still become a list item, a heading, a table row, the end of a code block or a link definition.
 */
const partialLine = /\n(?:[-+*=#>|:`~_![ \t]+|[ \t>]*(\d{1,2}[.)]?|\[\^?\d*\]?)[ \t]*)$/
const numberedItem = /^[ \t>]*\d{1,2}[.)][ \t]+\S/m

export const trimPartialBlockMarker = (text: string): string =>
  // Keep a number if the text has no numbered list yet: "42" may be the whole answer.
  text.replace(partialLine, (line, marker = '') =>
    /^\d/.test(marker) && !numberedItem.test(text) ? line : '',
  )
