import { Fragment, type ReactNode } from 'react'
import { findUrls } from '../../../core/format/findUrls'
import { WebLink } from './WebLink'

interface Props {
  text: string
  /** Draws what lies between the links. */
  children: (text: string) => ReactNode
}

/** A text by somebody who doesn't think of links: the addresses in it become some. */
export function AutoLinkedText(props: Props) {
  return [...splitAtUrls(props)]
}

function* splitAtUrls({ text, children }: Props): Generator<ReactNode> {
  const words = (from: number, to: number) =>
    from < to && <Fragment key={from}>{children(text.slice(from, to))}</Fragment>
  let end = 0
  for (const { start, text: address, href } of findUrls(text)) {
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
