import { Fragment, type ReactNode } from 'react'
import { WebLink } from './WebLink'

interface Props {
  text: string
  /** Draws what lies between the links. */
  children: (text: string) => ReactNode
}

/** Without the full stop or bracket that ends a sentence; a bracket that was opened within the address belongs to it. */
const address =
  /((?:https?:\/\/|www\.)[^\s<>"“”]*(?:[^\s<>"“”.,:;!?'’)\]}。，、！？）」]|(?<=(?:\/\/|www\.)\S*(?:\([^\s()]*\)|\[[^\s[\]]*\]))))/i

/** A text by somebody who doesn't think of links: the addresses in it become some. */
export function TextWithLinks({ text, children }: Props) {
  return text.split(address).map((piece, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no identity but their place
    <Fragment key={index}>
      {index % 2 ? <WebLink href={withScheme(piece)}>{piece}</WebLink> : piece && children(piece)}
    </Fragment>
  ))
}

const withScheme = (piece: string) => (/^www\./i.test(piece) ? `https://${piece}` : piece)
