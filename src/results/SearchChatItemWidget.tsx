import { startTransition, useEffect, useRef, useState } from 'react'
import { typeUnits } from '../ui/look/units'
import { Markdown } from '../ui/markdown/Markdown'
import { MarkdownParts } from '../ui/markdown/MarkdownParts'
import { whenSettled } from '../ui/screen/whenSettled'
import { AnswerCode } from './answer/AnswerCode'
import { PictureGroup } from './answer/PictureGroup'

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

const parts: readonly MarkdownParts[] = [OtherCode, OutlineCode, ToolCode].map((Code) => ({
  Code,
  Pictures: PictureGroup,
}))

/** What the assistant writes to be read: its reports, and the steps on the way there. */
export function SearchChatItemWidget({ text, fontSize, layoutType = 0 }: Props) {
  const shown = useBeginning(text)
  return (
    <MarkdownParts value={parts[layoutType] ?? parts[0]!}>
      <div style={{ fontSize: typeUnits(fontSize) }}>
        <Markdown text={shown} whole={text} isArticle />
      </div>
    </MarkdownParts>
  )
}

/** More than a screen, and what a slow phone draws between two frames. */
const firstPart = 2500
const nextPart = 4000
const whole = Number.POSITIVE_INFINITY

/** Of a long text what is seen first; the rest follows while the phone has nothing else to do. */
function useBeginning(text: string): string {
  const [length, setLength] = useState(text.length > firstPart ? firstPart : whole)
  const latest = useRef(text)
  latest.current = text
  const isWhole = length >= text.length
  useEffect(() => {
    if (isWhole) return
    const next = length + nextPart
    // What is written once all is seen belongs to it.
    const grow = () => startTransition(() => setLength(next < latest.current.length ? next : whole))
    if (length === firstPart) return whenSettled(grow)
    const timer = requestIdleCallback(grow, { timeout: 1000 })
    return () => cancelIdleCallback(timer)
  }, [length, isWhole])
  if (isWhole) return text
  const end = text.lastIndexOf('\n\n', length)
  return text.slice(0, end > 0 ? end : length)
}
