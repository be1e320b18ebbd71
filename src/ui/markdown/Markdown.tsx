import { memo, useState } from 'react'
import { Block } from './Block'
import styles from './Markdown.module.css'
import { MarkdownBlocks } from './MarkdownBlocks'

const SettledBlock = memo(Block)

/** A text as the assistant writes it, set like a page. Its sizes follow the font size around it. */
export function Markdown({ text }: { text: string }) {
  const [blocks] = useState(() => new MarkdownBlocks())
  return (
    <div className={styles.page}>
      {blocks.read(text).map((token, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
        <SettledBlock key={index} token={token} />
      ))}
    </div>
  )
}
