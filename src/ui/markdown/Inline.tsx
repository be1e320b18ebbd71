import type { MarkedToken, Token } from 'marked'
import type { ReactNode } from 'react'
import { withCharacters } from '../../core/format/withCharacters'
import { WebLink } from '../widgets/text/WebLink'

interface Props {
  tokens: readonly Token[] | undefined
  /** Lies in a link, which holds no other. */
  isLink?: boolean
}

/** Words with their emphasis and links. */
export function Inline({ tokens = [], isLink = false }: Props) {
  // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
  return tokens.map((token, index) => <Piece key={index} token={token as MarkedToken} isLink={isLink} />)
}

function Piece({ token, isLink }: { token: MarkedToken; isLink: boolean }): ReactNode {
  switch (token.type) {
    case 'strong':
      return (
        <strong>
          <Inline tokens={token.tokens} />
        </strong>
      )
    case 'em':
      return (
        <em>
          <Inline tokens={token.tokens} />
        </em>
      )
    case 'del':
      return (
        <del>
          <Inline tokens={token.tokens} />
        </del>
      )
    case 'codespan':
      return <code>{token.text}</code>
    case 'br':
      return <br />
    case 'link':
      return (
        <WebLink href={withCharacters(token.href)}>
          <Inline tokens={token.tokens} isLink />
        </WebLink>
      )
    case 'image':
      return isLink ? token.text : <WebLink href={withCharacters(token.href)}>{token.text}</WebLink>
    case 'text':
      return token.tokens ? <Inline tokens={token.tokens} /> : withCharacters(token.text)
    case 'escape':
      return token.text
    case 'html':
      return /^<br\s*\/?>$/i.test(token.raw) ? <br /> : token.raw
    default:
      return token.raw
  }
}
