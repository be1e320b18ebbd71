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
  /** Of which `text` is the beginning, where not all is shown. */
  fullText?: string
  /** For reading at length; otherwise it is set like a message. */
  isArticle?: boolean
  /** The first words have just come. */
  isJustStarted?: boolean
}

/** A text as the assistant writes it. Its sizes follow the font size around it. */
export function Markdown({ text, fullText = text, isArticle = false, isJustStarted = false }: Props) {
  const [blocks] = useState(() => new IncrementalMarkdownParser())
  const isGrowing = useIsStreaming(fullText, isJustStarted)
  return (
    <div className={isArticle ? `${styles.page} ${article.article}` : styles.page} dir="auto">
      {blocks.parse(text, isGrowing, fullText).map((token, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
        <CommonErrorWidget key={index} resetKey={token}>
          <MemoizedBlock token={token} />
        </CommonErrorWidget>
      ))}
    </div>
  )
}
