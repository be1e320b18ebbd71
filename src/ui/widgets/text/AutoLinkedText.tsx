/*
 * Cuts a text at its URLs and returns the pieces in order, with links for the URLs and the
 * caller's rendering for the rest.
 */
import { Fragment, type ReactNode } from 'react'
import { findUrls } from '../../../core/format/findUrls'
import { WebLink } from './WebLink'

interface Props {
  text: string
  /** Renders the text between the links. */
  children: (text: string) => ReactNode
}

/** Turns the URLs in plain text into links. */
export function AutoLinkedText(props: Props) {
  return [...splitAtUrls(props)]
}

function* splitAtUrls({ text, children }: Props): Generator<ReactNode> {
  // Yields `false` for an empty piece, such as before a leading URL, which React skips.
  const renderText = (from: number, to: number) =>
    from < to && <Fragment key={from}>{children(text.slice(from, to))}</Fragment>
  let end = 0
  for (const { start, text: url, href } of findUrls(text)) {
    yield renderText(end, start)
    yield (
      <WebLink key={start} href={href}>
        {url}
      </WebLink>
    )
    // Measures the URL as written in the text, since `href` may differ in length.
    end = start + url.length
  }
  yield renderText(end, text.length)
}
