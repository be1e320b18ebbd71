import type { MarkedToken, Token } from 'marked'
import type { ReactNode } from 'react'
import { withCharacters } from '../../core/format/withCharacters'
import { S } from '../../l10n/S'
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
    case 'image': {
      const name = withCharacters(token.text) || S.current.image
      return isLink ? name : <WebLink href={withCharacters(token.href)}>{name}</WebLink>
    }
    case 'text':
      return token.tokens ? <Inline tokens={token.tokens} /> : withCharacters(token.text)
    case 'escape':
      return token.text
    case 'checkbox':
      return null
    default:
      return token.raw
  }
}
