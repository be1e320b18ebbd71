import { completePartialMarkdown, trimPartialBlockMarker } from './completePartialMarkdown'
import { decodeHtmlEntities } from './decodeHtmlEntities'
import { matchEmphasisMarks } from './matchEmphasisMarks'

/** Longer than any preview that shows plain text. */
const maxLength = 1000

/** Header row, delimiter row and the other rows. */
const tablePattern = /^[ \t]*\|.*\n[ \t]*\|[ :|-]*-[ :|-]*$(\n[ \t]*\|.*)*/gm

/** Markers of headings, quotes and list items. */
const blockPrefix = /^[ \t]*((#{1,6}|>|[-*+]( \[[ x]\])?)\s+|(?=\d+[.)]\s))/gm

/** Link definition: "[1]: https://…" */
const linkDefinition = /^[ \t]*(\[[^\]\n]+\]):[ \t]*(?:https?:|mailto:|tel:|\/).*$/gm

const linkPattern = new RegExp(
  [
    // "[a link](https://…)", and images
    '!?\\[((?:[^[\\]]|\\[[^[\\]]*\\])*)\\]\\((?:[^()]|\\([^()]*\\))*\\)',
    // "[a link][1]", but not "list[0][1]"
    '(?<![\\w\\]])\\[([^[\\]]*[^[\\]\\d][^[\\]]*)\\]\\[[^[\\]]+\\]',
  ].join('|'),
  'g',
)

/** The closing fence may be missing while the answer is streaming. */
const codeBlockPattern = /^[ \t]*(```)[^`\n]*$(.*?)(?:^[ \t]*\1|(?!.))/gms
const inlineCodePattern = /(?<![`\\])(`+)(?!`)(.*?[^`])\1(?!`)/gs

/** Converts Markdown to plain text for previews of one or two lines. */
export function markdownToPreview(text: string, isStreaming = false): string {
  const excerpt = text.slice(0, maxLength)
  const plainText = (isStreaming ? completePartialMarkdown(trimPartialBlockMarker(excerpt)) : excerpt)
    .replace(codeBlockPattern, escapeCode)
    .replace(tablePattern, tableToText)
    // Lines without any text, such as "---".
    .replace(/^[|:\- \t]+$/gm, '')
    .replace(blockPrefix, '\n')
    // Only removes a definition if the text above refers to it.
    .replace(linkDefinition, (line, label: string, index: number, fullText: string) =>
      fullText.indexOf(label) < index ? '' : line,
    )
    .split(/\n\s*\n/)
    .map((paragraph) => stripEmphasis(stripLinks(paragraph.replace(inlineCodePattern, escapeCode))))
    .join(' ')
    .replace(/\\([!-/:-@[-`{-~])/g, '$1')
  return decodeHtmlEntities(plainText).replace(/\s+/g, ' ').trim()
}

/** Escapes punctuation in code, so that it isn't read as Markdown. */
const escapeCode = (_: string, _ticks: string, code: string) => code.replace(/[!-/:-@[-`{-~]/g, '\\$&')

/** Puts each cell into its own paragraph, because emphasis can't span cells. */
function tableToText(table: string): string {
  const cells = table.split('|').map((cell) => cell.trim())
  return `${cells.filter((cell) => /[^:-]/.test(cell)).join('\n\n· ')}\n`
}

function stripLinks(text: string): string {
  return text.replace(linkPattern, (_, label?: string, name?: string) =>
    // Without its brackets, a source number would merge with the number before it.
    label && /^\d{1,3}$/.test(label) ? `[${label}]` : stripLinks(label ?? name ?? ''),
  )
}

function stripEmphasis(text: string): string {
  const chars = text.split('')
  for (const { mark, start, end } of matchEmphasisMarks(text).pairs) {
    chars.fill('', start, start + mark.length).fill('', end, end + mark.length)
  }
  return chars.join('')
}
