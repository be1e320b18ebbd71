import { Fragment, type ReactNode } from 'react'
import { webAddresses } from '../../../core/format/webAddresses'
import { WebLink } from './WebLink'

interface Props {
  text: string
  /** Draws what lies between the links. */
  children: (text: string) => ReactNode
}

/** A text by somebody who doesn't think of links: the addresses in it become some. */
export function TextWithLinks(props: Props) {
  return [...pieces(props)]
}

function* pieces({ text, children }: Props): Generator<ReactNode> {
  const words = (from: number, to: number) =>
    from < to && <Fragment key={from}>{children(text.slice(from, to))}</Fragment>
  let end = 0
  for (const { start, address, href } of webAddresses(text)) {
    yield words(end, start)
    yield (
      <WebLink key={start} href={href}>
        {address}
      </WebLink>
    )
    end = start + address.length
  }
  yield words(end, text.length)
}
