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

/** Deeper blocks are shown as raw text, because rendering them is slow and nobody could read them anyway. */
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

/** Top-level blocks take their direction from their first letters, nested ones inherit it. */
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
  const lastNumber = start + items.length - 1
  const needsWiderMargin = lastNumber > 99
  return (
    <ol
      dir={dir}
      start={start}
      style={needsWiderMargin ? ({ '--digits': `${lastNumber}`.length } as CSSProperties) : undefined}
    >
      {items}
    </ol>
  )
}

interface ItemProps {
  item: Tokens.ListItem
  depth: number
}

/** A link that may be defined elsewhere in the text, such as "[the map][1]". */
const possibleReferenceLink = /\[[^\]]*\](?!\()/

/**
 * Memoized by its source text, because the whole list is parsed again with every streamed word. Items with reference
 * links always rerender, as the definitions may arrive later.
 */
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
