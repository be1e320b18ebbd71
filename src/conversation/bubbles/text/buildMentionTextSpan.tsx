import type { ReactNode } from 'react'
import { unspacedScriptLetter } from '../../../core/format/unspacedScriptLetter'
import type { GroupChatMentionUserModel } from '../../../model/message/GroupChatMentionUserModel'
import { scaledFontSize } from '../../../ui/look/scaledLength'

/** Renders the text of a message with highlighted mentions. */
export function buildMentionTextSpan(
  text: string,
  users: readonly GroupChatMentionUserModel[],
  fontSize: number,
): ReactNode {
  // "--" stands for a missing name. An empty name matches every mention.
  const names = users
    .flatMap(({ username = '--', usernick = '--', user_remark = '--' }) => [username, usernick, user_remark])
    .map((name) => name.trim())
    .filter((name) => text.includes(name))
  names.sort((one, other) => other.length - one.length)
  const parts: ReactNode[] = []
  let renderedLength = 0
  for (const { index: start } of text.matchAll(/[@＠](?=[^\s@＠])/g)) {
    if (start < renderedLength) continue
    const end = endOfMention(text, start + 1, names)
    const mention = text.slice(start, end)
    if (!names.some((name) => mention.includes(name))) continue
    parts.push(
      text.slice(renderedLength, start),
      // `dir` isolates the name, so that it doesn't affect the direction of the text after it.
      <span key={start} style={{ color: 'var(--accent)' }} dir="auto">
        {mention}
      </span>,
    )
    renderedLength = end
  }
  return (
    <span style={{ fontSize: scaledFontSize(fontSize), lineHeight: 1.5 }}>
      {parts}
      {text.slice(renderedLength)}
    </span>
  )
}

/**
 * Returns the end of the word after an "@", or of a name with several words. In scripts without spaces, the mention
 * ends with the name.
 */
function endOfMention(text: string, start: number, names: readonly string[]): number {
  const matchingNames = names.filter((name) => name && text.startsWith(name, start))
  const unspacedName = matchingNames.find((name) => {
    const next = text.codePointAt(start + name.length)
    return (
      unspacedScriptLetter.test([...name].at(-1)!) ||
      (next !== undefined && unspacedScriptLetter.test(String.fromCodePoint(next)))
    )
  })
  if (unspacedName) return start + unspacedName.length
  const multiWordName = matchingNames.find((name) => /\S\s+\S/.test(name))
  restOfWord.lastIndex = start + (multiWordName?.length ?? 0)
  // Moves `lastIndex` to the end of the word.
  restOfWord.test(text)
  return restOfWord.lastIndex
}

const restOfWord = /[^\s@＠]*/y
