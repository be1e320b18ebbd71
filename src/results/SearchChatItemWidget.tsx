import { startTransition, useEffect, useRef, useState } from 'react'
import { scaledFontSize } from '../ui/look/scaledLength'
import { Markdown } from '../ui/markdown/Markdown'
import { MarkdownComponents } from '../ui/markdown/MarkdownComponents'
import { whenIdle } from '../ui/screen/whenIdle'
import { AnswerCode } from './answer/AnswerCode'
import { ImageGroup } from './answer/ImageGroup'
import { jsonBlockLayout } from './jsonBlockLayout'

interface Props {
  /** Markdown. */
  text: string
  fontSize: number
  /** One of the values in `jsonBlockLayout`. */
  layoutType?: number
}

const OutlineCode = (props: { code: string; language: string }) => (
  <AnswerCode {...props} layoutType={jsonBlockLayout.slideOutline} />
)
const ToolCallCode = (props: { code: string; language: string }) => (
  <AnswerCode {...props} layoutType={jsonBlockLayout.toolCall} />
)
const CodeWithoutJson = (props: { code: string; language: string }) => (
  <AnswerCode {...props} layoutType={jsonBlockLayout.hidden} />
)

/** The indexes are the values in `jsonBlockLayout`. */
const componentsByLayoutType: readonly MarkdownComponents[] = [
  CodeWithoutJson,
  OutlineCode,
  ToolCallCode,
].map((Code) => ({
  Code,
  Images: ImageGroup,
}))

/** Renders text by the assistant: its reports and the steps of its tasks. */
export function SearchChatItemWidget({ text, fontSize, layoutType = jsonBlockLayout.hidden }: Props) {
  const visibleText = useProgressiveText(text)
  return (
    <MarkdownComponents value={componentsByLayoutType[layoutType] ?? componentsByLayoutType[0]!}>
      <div style={{ fontSize: scaledFontSize(fontSize) }}>
        <Markdown text={visibleText} fullText={text} isArticle />
      </div>
    </MarkdownComponents>
  )
}

/** Characters that are rendered first. They fill more than a screen. */
const initialLength = 2500
/** Characters that a slow phone can render between two frames. */
const lengthStep = 4000
const fullLength = Number.POSITIVE_INFINITY

/** Returns only the beginning of a long text at first, and more of it whenever the browser is idle. */
function useProgressiveText(text: string): string {
  const [length, setLength] = useState(text.length > initialLength ? initialLength : fullLength)
  const latestText = useRef(text)
  latestText.current = text
  const isComplete = length >= text.length
  useEffect(() => {
    if (isComplete) return
    const nextLength = length + lengthStep
    // Once the whole text is visible, text that is added later appears immediately.
    const showMore = () =>
      startTransition(() => setLength(nextLength < latestText.current.length ? nextLength : fullLength))
    if (length === initialLength) return whenIdle(showMore)
    const timer = requestIdleCallback(showMore, { timeout: 1000 })
    return () => cancelIdleCallback(timer)
  }, [length, isComplete])
  if (isComplete) return text
  const end = text.lastIndexOf('\n\n', length)
  return text.slice(0, end > 0 ? end : length)
}
