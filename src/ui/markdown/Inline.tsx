/*
 * Turns marked's inline tokens into React nodes by recursion: a token with children hands them
 * back to the list renderer, while a leaf becomes text or an element of its own. A flag travels
 * down with the tokens and is set at a link, so that at any depth below it an image gives only its
 * name and no anchor ends up inside another.
 */
import type { MarkedToken, Token } from 'marked'
import type { ReactNode } from 'react'
import { decodeHtmlEntities } from '../../core/format/decodeHtmlEntities'
import { S } from '../../l10n/S'
import { WebLink } from '../widgets/text/WebLink'

interface Props {
  tokens: readonly Token[] | undefined
  /** Links can't be nested, so an image inside a link is shown as text. */
  isInsideLink?: boolean
}

/** Text with its formatting and links. */
export function Inline({ tokens = [], isInsideLink = false }: Props) {
  return tokens.map((token, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
    <InlineToken key={index} token={token as MarkedToken} isInsideLink={isInsideLink} />
  ))
}

function InlineToken({ token, isInsideLink }: { token: MarkedToken; isInsideLink: boolean }): ReactNode {
  switch (token.type) {
    case 'strong':
      return (
        <strong>
          <Inline tokens={token.tokens} isInsideLink={isInsideLink} />
        </strong>
      )
    case 'em':
      return (
        <em>
          <Inline tokens={token.tokens} isInsideLink={isInsideLink} />
        </em>
      )
    case 'del':
      return (
        <del>
          <Inline tokens={token.tokens} isInsideLink={isInsideLink} />
        </del>
      )
    case 'codespan':
      // Not decoded, unlike plain text, so code that spells out an entity shows it as written.
      return <code>{token.text}</code>
    case 'br':
      return <br />
    case 'link':
      return (
        <WebLink href={decodeHtmlEntities(token.href)}>
          <Inline tokens={token.tokens} isInsideLink />
        </WebLink>
      )
    case 'image': {
      // `||` also catches an empty alt text, which would leave a link with nothing to see or
      // click.
      const name = decodeHtmlEntities(token.text) || S.current.image
      return isInsideLink ? name : <WebLink href={decodeHtmlEntities(token.href)}>{name}</WebLink>
    }
    case 'text':
      // Text can have children of its own, and only a leaf is decoded here.
      return token.tokens ? (
        <Inline tokens={token.tokens} isInsideLink={isInsideLink} />
      ) : (
        decodeHtmlEntities(token.text)
      )
    case 'escape':
      return token.text
    case 'checkbox':
      return null
    default:
      return token.raw
  }
}
