import { memo, useState } from 'react'
import { CommonErrorWidget } from '../widgets/CommonErrorWidget'
import article from './Article.module.css'
import { Block } from './Block'
import styles from './Markdown.module.css'
import { MarkdownBlocks } from './MarkdownBlocks'
import { useIsGrowing } from './useIsGrowing'

const SettledBlock = memo(Block)

interface Props {
  text: string
  /** Of which `text` is the beginning, where not all is shown. */
  whole?: string
  /** For reading at length; otherwise it is set like a message. */
  isArticle?: boolean
  /** The first words have just come. */
  hasJustBegun?: boolean
}

/** A text as the assistant writes it. Its sizes follow the font size around it. */
export function Markdown({ text, whole = text, isArticle = false, hasJustBegun = false }: Props) {
  const [blocks] = useState(() => new MarkdownBlocks())
  const isGrowing = useIsGrowing(whole, hasJustBegun)
  return (
    <div className={isArticle ? `${styles.page} ${article.article}` : styles.page} dir="auto">
      {blocks.read(text, isGrowing, whole).map((token, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
        <CommonErrorWidget key={index} content={token}>
          <SettledBlock token={token} />
        </CommonErrorWidget>
      ))}
    </div>
  )
}
