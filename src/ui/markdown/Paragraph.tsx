import type { Token, Tokens } from 'marked'
import { Fragment, useContext } from 'react'
import { decodeHtmlEntities } from '../../core/format/decodeHtmlEntities'
import { Inline } from './Inline'
import { MarkdownComponents, type MarkdownImage } from './MarkdownComponents'

interface Props {
  tokens: readonly Token[] | undefined
  /** True inside another block, such as a list item, where plain text needs no `<p>`. */
  isNested?: boolean
}

/** A paragraph of text. If the page can show images, they are split off and placed between the text. */
export function Paragraph({ tokens = [], isNested = false }: Props) {
  const { Images } = useContext(MarkdownComponents)
  if (!Images || !tokens.some(imageIn)) {
    const content = <Inline tokens={tokens} />
    return isNested ? content : <p>{content}</p>
  }
  return splitAtImages(tokens).map((part, index) => {
    const images = part.flatMap((token) => imageIn(token) ?? [])
    return images.length > 0 ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
      <Fragment key={index}>
        <Images images={images.map(toMarkdownImage)} />
        {/* A link around an image is shown below it. */}
        {part.filter(isLink).map((link, linkIndex) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
          <p key={linkIndex}>
            <Inline tokens={[link]} />
          </p>
        ))}
      </Fragment>
    ) : (
      // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
      <p key={index}>
        <Inline
          tokens={part.map((token, position) =>
            trimTextToken(token, position === 0, position === part.length - 1),
          )}
        />
      </p>
    )
  })
}

/** Removes the spaces next to an image. */
function trimTextToken(token: Token, isFirst: boolean, isLast: boolean): Token {
  if (token.type !== 'text') return token
  let { text } = token as Tokens.Text
  if (isFirst) text = text.trimStart()
  if (isLast) text = text.trimEnd()
  return { ...token, text } as Token
}

const isLink = ({ type }: Token) => type === 'link'

/** Returns the image if the token is one, or if it's a link around one. */
function imageIn(token: Token): Tokens.Image | undefined {
  if (token.type === 'image') return token as Tokens.Image
  const [firstChild, ...otherChildren] = (isLink(token) && (token as Tokens.Link).tokens) || []
  return firstChild && otherChildren.length === 0 ? imageIn(firstChild) : undefined
}

const isBlank = (token: Token) => token.type === 'br' || !token.raw.trim()

const toMarkdownImage = ({ href, text, title }: Tokens.Image): MarkdownImage => ({
  url: decodeHtmlEntities(href),
  altText: decodeHtmlEntities(text),
  caption: title ? decodeHtmlEntities(title) : undefined,
})

/** Groups tokens into runs of text and runs of images, without the spaces and line breaks around images. */
function splitAtImages(tokens: readonly Token[]): Token[][] {
  const parts: Token[][] = []
  let blanks: Token[] = []
  for (const token of tokens) {
    if (isBlank(token)) {
      blanks.push(token)
      continue
    }
    const last = parts.at(-1)
    const isSameKind = last && !imageIn(last[0]!) === !imageIn(token)
    if (isSameKind) last.push(...blanks, token)
    else parts.push([token])
    blanks = []
  }
  return parts
}
