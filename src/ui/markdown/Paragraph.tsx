import type { Token, Tokens } from 'marked'
import { Fragment, useContext } from 'react'
import { withCharacters } from '../../core/format/withCharacters'
import { Inline } from './Inline'
import { MarkdownParts, type MarkdownPicture } from './MarkdownParts'

interface Props {
  tokens: readonly Token[] | undefined
  /** Lies within something else, as the words of a list do. */
  isPart?: boolean
}

/** Words, and the pictures among them, which stand between the lines. */
export function Paragraph({ tokens = [], isPart = false }: Props) {
  const { Pictures } = useContext(MarkdownParts)
  if (!Pictures || !tokens.some(pictureIn)) {
    const words = <Inline tokens={tokens} />
    return isPart ? words : <p>{words}</p>
  }
  return partsOf(tokens).map((part, index) => {
    const pictures = part.flatMap((token) => pictureIn(token) ?? [])
    return pictures.length > 0 ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
      <Fragment key={index}>
        <Pictures pictures={pictures.map(toPicture)} />
        {part.filter(isLink).map((link, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
          <p key={place}>
            <Inline tokens={[link]} />
          </p>
        ))}
      </Fragment>
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
      <p key={index}>
        <Inline tokens={part.map((token, place) => trimmed(token, place === 0, place === part.length - 1))} />
      </p>
    )
  })
}

/** Without the blanks towards a picture. */
function trimmed(token: Token, isFirst: boolean, isLast: boolean): Token {
  if (token.type !== 'text') return token
  let { text } = token as Tokens.Text
  if (isFirst) text = text.trimStart()
  if (isLast) text = text.trimEnd()
  return { ...token, text } as Token
}

const isLink = ({ type }: Token) => type === 'link'

/** One that leads somewhere is looked at first of all; its words below it are the link. */
function pictureIn(token: Token): Tokens.Image | undefined {
  if (token.type === 'image') return token as Tokens.Image
  const [only, ...others] = (isLink(token) && (token as Tokens.Link).tokens) || []
  return only && others.length === 0 ? pictureIn(only) : undefined
}

const isBlank = (token: Token) => token.type === 'br' || !token.raw.trim()

const toPicture = ({ href, text, title }: Tokens.Image): MarkdownPicture => ({
  url: withCharacters(href),
  text: withCharacters(text),
  caption: title ? withCharacters(title) : undefined,
})

/** Runs of either words or pictures; the blanks around pictures say nothing. */
function partsOf(tokens: readonly Token[]): Token[][] {
  const parts: Token[][] = []
  let blanks: Token[] = []
  for (const token of tokens) {
    const last = parts.at(-1)
    if (isBlank(token)) {
      blanks.push(token)
    } else if (last && !pictureIn(last[0]!) === !pictureIn(token)) {
      last.push(...blanks, token)
      blanks = []
    } else {
      parts.push([token])
      blanks = []
    }
  }
  return parts
}
