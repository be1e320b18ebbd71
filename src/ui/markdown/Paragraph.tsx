import type { Token, Tokens } from 'marked'
import { Fragment, useContext } from 'react'
import { decodeHtmlEntities } from '../../core/format/decodeHtmlEntities'
import { Inline } from './Inline'
import { MarkdownComponents, type MarkdownImage } from './MarkdownComponents'

interface Props {
  tokens: readonly Token[] | undefined
  /** Lies within something else, as the words of a list do. */
  isNested?: boolean
}

/** Words, and the pictures among them, which stand between the lines. */
export function Paragraph({ tokens = [], isNested = false }: Props) {
  const { Pictures } = useContext(MarkdownComponents)
  if (!Pictures || !tokens.some(imageIn)) {
    const words = <Inline tokens={tokens} />
    return isNested ? words : <p>{words}</p>
  }
  return splitAtImages(tokens).map((part, index) => {
    const pictures = part.flatMap((token) => imageIn(token) ?? [])
    return pictures.length > 0 ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
      <Fragment key={index}>
        <Pictures pictures={pictures.map(toMarkdownImage)} />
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
        <Inline
          tokens={part.map((token, place) => trimTextToken(token, place === 0, place === part.length - 1))}
        />
      </p>
    )
  })
}

/** Without the blanks towards a picture. */
function trimTextToken(token: Token, isFirst: boolean, isLast: boolean): Token {
  if (token.type !== 'text') return token
  let { text } = token as Tokens.Text
  if (isFirst) text = text.trimStart()
  if (isLast) text = text.trimEnd()
  return { ...token, text } as Token
}

const isLink = ({ type }: Token) => type === 'link'

/** One that leads somewhere is looked at first of all; its words below it are the link. */
function imageIn(token: Token): Tokens.Image | undefined {
  if (token.type === 'image') return token as Tokens.Image
  const [only, ...others] = (isLink(token) && (token as Tokens.Link).tokens) || []
  return only && others.length === 0 ? imageIn(only) : undefined
}

const isBlank = (token: Token) => token.type === 'br' || !token.raw.trim()

const toMarkdownImage = ({ href, text, title }: Tokens.Image): MarkdownImage => ({
  url: decodeHtmlEntities(href),
  altText: decodeHtmlEntities(text),
  caption: title ? decodeHtmlEntities(title) : undefined,
})

/** Runs of either words or pictures; the blanks around pictures say nothing. */
function splitAtImages(tokens: readonly Token[]): Token[][] {
  const parts: Token[][] = []
  let blanks: Token[] = []
  for (const token of tokens) {
    const last = parts.at(-1)
    if (isBlank(token)) {
      blanks.push(token)
    } else if (last && !imageIn(last[0]!) === !imageIn(token)) {
      last.push(...blanks, token)
      blanks = []
    } else {
      parts.push([token])
      blanks = []
    }
  }
  return parts
}
