import type { MarkedToken, Token, Tokens } from 'marked'
import { type CSSProperties, memo, useContext } from 'react'
import { S } from '../../l10n/S'
import { Inline } from './Inline'
import styles from './Markdown.module.css'
import { MarkdownComponents } from './MarkdownComponents'
import { Paragraph } from './Paragraph'
import { TableBlock } from './TableBlock'

interface Props {
  token: Token
  depth?: number
}

/** Beyond it nobody can follow, and the browser has to work hard. */
const maxDepth = 10

export function Block({ token, depth = 0 }: Props) {
  const { Code } = useContext(MarkdownComponents)
  if (depth > maxDepth) return token.raw
  const block = token as MarkedToken
  switch (block.type) {
    case 'paragraph':
      return <Paragraph tokens={block.tokens} />
    case 'heading': {
      const Heading = `h${block.depth}` as 'h1'
      return (
        <Heading>
          <Inline tokens={block.tokens} />
        </Heading>
      )
    }
    case 'list':
      return <ListBlock list={block} depth={depth} />
    case 'blockquote':
      return (
        <blockquote dir={textDirection(depth)}>
          <Blocks tokens={block.tokens} depth={depth + 1} />
        </blockquote>
      )
    case 'code':
      return <Code code={block.text} language={block.lang ?? ''} />
    case 'table':
      return <TableBlock table={block} dir={textDirection(depth)} />
    case 'hr':
      return <hr />
    case 'text':
      return block.tokens ? <Paragraph tokens={block.tokens} isNested /> : block.text
    case 'html':
      return <p>{block.text}</p>
    default:
      return null
  }
}

/** That of its first letters; what lies within follows, whatever it begins with. */
const textDirection = (depth: number) => (depth === 0 ? 'auto' : undefined)

function Blocks({ tokens, depth }: { tokens: readonly Token[]; depth: number }) {
  return tokens.map((token, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
    <Block key={index} token={token} depth={depth} />
  ))
}

function ListBlock({ list, depth }: { list: Tokens.List; depth: number }) {
  const items = list.items.map((item, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
    <ListItem key={index} item={item} depth={depth} />
  ))
  const dir = textDirection(depth)
  if (!list.ordered) return <ul dir={dir}>{items}</ul>
  const start = Number(list.start)
  const last = start + items.length - 1
  return (
    <ol
      dir={dir}
      start={start}
      style={last > 99 ? ({ '--digits': `${last}`.length } as CSSProperties) : undefined}
    >
      {items}
    </ol>
  )
}

interface ItemProps {
  item: Tokens.ListItem
  depth: number
}

/** A link whose target stands elsewhere in the text. */
const possibleReferenceLink = /\[[^\]]*\](?!\()/

/** A list may be as long as the answer, and it is read anew with every word. */
const ListItem = memo(
  function ListItem({ item, depth }: ItemProps) {
    return (
      <li className={item.task ? styles.task : undefined}>
        {item.task &&
          (item.checked ? <i className={styles.done} role="img" aria-label={S.current.done} /> : <i />)}
        <Blocks tokens={item.tokens} depth={depth + 1} />
      </li>
    )
  },
  ({ item: before }, { item: after }) =>
    before.raw === after.raw && before.loose === after.loose && !possibleReferenceLink.test(after.raw),
)
