import type { ReactNode } from 'react'
import { unspacedScriptLetter } from '../../../core/format/unspacedScriptLetter'
import type { GroupChatMentionUserModel } from '../../../model/message/GroupChatMentionUserModel'
import { scaledFontSize } from '../../../ui/look/scaledLength'

/** The text of a message, in which the names of those whom it mentions stand out. */
export function buildMentionTextSpan(
  text: string,
  users: readonly GroupChatMentionUserModel[],
  fontSize: number,
): ReactNode {
  const names = users
    .flatMap(({ username = '--', usernick = '--', user_remark = '--' }) => [username, usernick, user_remark])
    .map((name) => name.trim())
    .filter((name) => text.includes(name))
  names.sort((one, other) => other.length - one.length)
  const pieces: ReactNode[] = []
  let done = 0
  for (const { index: start } of text.matchAll(/[@＠](?=[^\s@＠])/g)) {
    if (start < done) continue
    const end = endOfMention(text, start + 1, names)
    const mention = text.slice(start, end)
    if (!names.some((name) => mention.includes(name))) continue
    pieces.push(
      text.slice(done, start),
      // A name says nothing of the way that the words behind it run.
      <span key={start} style={{ color: 'var(--accent)' }} dir="auto">
        {mention}
      </span>,
    )
    done = end
  }
  return (
    <span style={{ fontSize: scaledFontSize(fontSize), lineHeight: 1.5 }}>
      {pieces}
      {text.slice(done)}
    </span>
  )
}

/** Behind the word after an "@", a name of several words included. A name ends it where such a script needs no blank. */
function endOfMention(text: string, start: number, names: readonly string[]): number {
  const named = names.filter((name) => name && text.startsWith(name, start))
  const joined = named.find((name) => {
    const next = text.codePointAt(start + name.length)
    return (
      unspacedScriptLetter.test([...name].at(-1)!) ||
      (next !== undefined && unspacedScriptLetter.test(String.fromCodePoint(next)))
    )
  })
  if (joined) return start + joined.length
  restOfWord.lastIndex = start + (named.find((name) => /\S\s+\S/.test(name))?.length ?? 0)
  restOfWord.test(text)
  return restOfWord.lastIndex
}

const restOfWord = /[^\s@＠]*/y
