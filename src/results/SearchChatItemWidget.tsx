import { startTransition, useEffect, useRef, useState } from 'react'
import { scaledFontSize } from '../ui/look/scaledLength'
import { Markdown } from '../ui/markdown/Markdown'
import { MarkdownComponents } from '../ui/markdown/MarkdownComponents'
import { whenIdle } from '../ui/screen/whenIdle'
import { AnswerCode } from './answer/AnswerCode'
import { ImageGroup } from './answer/ImageGroup'

interface Props {
  /** Markdown. */
  text: string
  fontSize: number
  /** What a block of JSON is: 1 the outline of slides, 2 the call of a tool. Otherwise it is left out. */
  layoutType?: number
}

const OutlineCode = (props: { code: string; language: string }) => <AnswerCode {...props} layoutType={1} />
const ToolCode = (props: { code: string; language: string }) => <AnswerCode {...props} layoutType={2} />
const OtherCode = (props: { code: string; language: string }) => <AnswerCode {...props} layoutType={0} />

const partsByLayoutType: readonly MarkdownComponents[] = [OtherCode, OutlineCode, ToolCode].map((Code) => ({
  Code,
  Pictures: ImageGroup,
}))

/** What the assistant writes to be read: its reports, and the steps on the way there. */
export function SearchChatItemWidget({ text, fontSize, layoutType = 0 }: Props) {
  const shown = useProgressiveText(text)
  return (
    <MarkdownComponents value={partsByLayoutType[layoutType] ?? partsByLayoutType[0]!}>
      <div style={{ fontSize: scaledFontSize(fontSize) }}>
        <Markdown text={shown} fullText={text} isArticle />
      </div>
    </MarkdownComponents>
  )
}

/** More than a screen, and what a slow phone draws between two frames. */
const initialLength = 2500
const lengthStep = 4000
const fullLength = Number.POSITIVE_INFINITY

/** Of a long text what is seen first; the rest follows while the phone has nothing else to do. */
function useProgressiveText(text: string): string {
  const [length, setLength] = useState(text.length > initialLength ? initialLength : fullLength)
  const latest = useRef(text)
  latest.current = text
  const isWhole = length >= text.length
  useEffect(() => {
    if (isWhole) return
    const next = length + lengthStep
    // What is written once all is seen belongs to it.
    const grow = () => startTransition(() => setLength(next < latest.current.length ? next : fullLength))
    if (length === initialLength) return whenIdle(grow)
    const timer = requestIdleCallback(grow, { timeout: 1000 })
    return () => cancelIdleCallback(timer)
  }, [length, isWhole])
  if (isWhole) return text
  const end = text.lastIndexOf('\n\n', length)
  return text.slice(0, end > 0 ? end : length)
}
