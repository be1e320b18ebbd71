import type { Token, Tokens } from 'marked'
import { useContext } from 'react'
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
  const pieces = Pictures ? tokens.map(withoutLink) : tokens
  if (!Pictures || !pieces.some(isPicture)) {
    const words = <Inline tokens={tokens} />
    return isPart ? words : <p>{words}</p>
  }
  return partsOf(pieces).map((part, index) => {
    const pictures = part.filter(isPicture).map(toPicture)
    return pictures.length > 0 ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
      <Pictures key={index} pictures={pictures} />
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

const isPicture = (token: Token): token is Tokens.Image => token.type === 'image'
/** A picture that leads somewhere is looked at first of all. */
function withoutLink(token: Token): Token {
  const [only, ...others] = (token.type === 'link' && token.tokens) || []
  return only && others.length === 0 && isPicture(only) ? only : token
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
    } else if (last && isPicture(last[0]!) === isPicture(token)) {
      last.push(...blanks, token)
      blanks = []
    } else {
      parts.push([token])
      blanks = []
    }
  }
  return parts
}
