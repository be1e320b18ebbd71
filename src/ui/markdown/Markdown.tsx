import { memo, useState } from 'react'
import { CommonErrorWidget } from '../widgets/CommonErrorWidget'
import article from './Article.module.css'
import { Block } from './Block'
import { IncrementalMarkdownParser } from './IncrementalMarkdownParser'
import styles from './Markdown.module.css'
import { useIsStreaming } from './useIsStreaming'

const MemoizedBlock = memo(Block)

interface Props {
  text: string
  /** The whole text, if `text` is only its beginning. */
  fullText?: string
  /** Uses the typography for long texts instead of that of a message. */
  isArticle?: boolean
  /** True if the first words have only just arrived, so the text counts as streaming. */
  isJustStarted?: boolean
}

/** Renders Markdown from the assistant. Its sizes are relative to the parent's font size. */
export function Markdown({ text, fullText = text, isArticle = false, isJustStarted = false }: Props) {
  const [parser] = useState(() => new IncrementalMarkdownParser())
  const isStreaming = useIsStreaming(fullText, isJustStarted)
  return (
    <div className={isArticle ? `${styles.page} ${article.article}` : styles.page} dir="auto">
      {parser.parse(text, isStreaming, fullText).map((token, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
        <CommonErrorWidget key={index} resetKey={token}>
          <MemoizedBlock token={token} />
        </CommonErrorWidget>
      ))}
    </div>
  )
}
