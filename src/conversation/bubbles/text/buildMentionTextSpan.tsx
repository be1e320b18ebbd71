import type { ReactNode } from 'react'
import type { GroupChatMentionUserModel } from '../../../model/message/GroupChatMentionUserModel'
import { typeUnits } from '../../../ui/look/units'
import { joins } from '../../composer/field/mentionPositions'

/** The text of a message, in which the names of those whom it mentions stand out. */
export function buildMentionTextSpan(
  text: string,
  users: readonly GroupChatMentionUserModel[],
  fontSize: number,
): ReactNode {
  const names = users.flatMap(({ username = '--', usernick = '--', user_remark = '--' }) => [
    username,
    usernick,
    user_remark,
  ])
  // Every second piece is an "@" with the word after it, or with a name of several words.
  const pieces = text.split(mentionPattern(names)).map((piece, index) => {
    if (index % 2 === 0 || !names.some((name) => piece.includes(name))) return piece
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no identity but their place
      <span key={index} style={{ color: 'var(--accent)' }}>
        {piece}
      </span>
    )
  })
  return <span style={{ fontSize: typeUnits(fontSize), lineHeight: 1.5 }}>{pieces}</span>
}

function mentionPattern(names: readonly string[]): RegExp {
  const byLength = names
    .filter(Boolean)
    .sort((one, other) => other.length - one.length)
    .map((name) => name.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'))
  const beforeJoined = byLength.map((name) => `${name}(?:(?<=${joins.source})|(?=${joins.source}))`)
  const longNames = byLength.filter((name) => /\S\s+\S/.test(name)).map((name) => `${name}[^\\s@＠]*`)
  return new RegExp(`([@＠](?:${[...beforeJoined, ...longNames, '[^\\s@＠]+'].join('|')}))`, 'u')
}
