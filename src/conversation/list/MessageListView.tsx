import { observer } from 'mobx-react-lite'
import { memo, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { screenful } from '../../model/message/GroupMessaging'
import { painted } from '../../ui/screen/painted'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { GroupChatMessageItem } from '../bubbles/GroupChatMessageItem'
import { useConversation } from '../Conversation'
import { JumpButton } from './JumpButton'
import { LatestWords } from './LatestWords'
import styles from './MessageListView.module.css'
import type { MessageScroll } from './MessageScroll'
import type { MessageChapter, MessageSection, MessageSections } from './MessageSections'
import type { SectionWatch } from './SectionWatch'

/** A row's usual height, for those not drawn yet; in design units. */
const usualHeight = 92

interface Props {
  sections: MessageSections
  scroll: MessageScroll
}

/** All loaded messages of the conversation, the newest at the bottom. */
export const MessageListView = observer(function MessageListView({ sections, scroll }: Props) {
  const { history, messageList } = useConversation().controller
  const view = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => scroll.attach(view.current!), [scroll])

  const { all } = sections
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    void painted().then(() => setLate(messageList.length === 0))
  }, [messageList])
  // A short list would only jump when the sign comes and goes.
  const mayGoOn = !history.noMoreHistory && messageList.length > screenful
  return (
    <div className={styles.area}>
      <div ref={view} className={styles.view}>
        <div
          className={styles.list}
          data-in-part={history.isListedInPart || undefined}
          data-late={(isLate && all.length > 0) || undefined}
        >
          {mayGoOn && (
            // Keeps its place also when it is empty: nothing may move under the finger.
            <div className={styles.loading}>{history.isLoadingHistory && <Spinner size={18} />}</div>
          )}
          {sections.chapters.map((chapter) => (
            <Chapter key={chapter.key} chapter={chapter} sections={sections} scroll={scroll} />
          ))}
        </div>
      </div>
      {isLate && all.length === 0 && history.isLoadingHistory && (
        <div className={styles.waiting}>
          <Spinner size={24} />
        </div>
      )}
      <JumpButton scroll={scroll} />
      <LatestWords />
    </div>
  )
})

interface ChapterProps {
  chapter: MessageChapter
  sections: MessageSections
  scroll: MessageScroll
}

/** Very far from the screen it is a single box of the same height, however many sections it has. */
const Chapter = memo(function Chapter({ chapter, sections: { all }, scroll }: ChapterProps) {
  const element = useRef<HTMLDivElement>(null)
  const [farHeight, setFarHeight] = useState<number>()
  const heights = useRef(new Map<number, string>())
  const { key } = chapter
  useEffect(
    () =>
      scroll.chapterWatch.add(key, element.current!, (isNear, height) => {
        const change = () => setFarHeight(isNear ? undefined : height)
        if (height === undefined) change()
        else startTransition(change)
      }),
    [scroll, key],
  )
  return (
    <div ref={element} data-chapter={key} style={{ height: farHeight }}>
      {farHeight === undefined &&
        chapter.sections.map((section) => (
          <Section
            key={section.key}
            section={section}
            watch={scroll.sectionWatch}
            heights={heights.current}
            startsDrawn={all.indexOf(section) >= all.length - 3}
          />
        ))}
    </div>
  )
})

interface SectionProps {
  section: MessageSection
  watch: SectionWatch
  /** Of the chapter's sections while they are empty; they outlive the sections. */
  heights: Map<number, string>
  startsDrawn: boolean
}

/**
 * Far from the screen it is an empty box of the same height. Whatever makes it higher or lower waits for the next frame:
 * when the page is measured between two frames, Chrome takes such a change for a part of the scrolling.
 */
const Section = memo(function Section({ section, watch, heights, startsDrawn }: SectionProps) {
  const element = useRef<HTMLDivElement>(null)
  const [isDrawn, setDrawn] = useState(startsDrawn)
  const { key, messages } = section
  const usual = `calc(${messages.length * usualHeight} * var(--u))`

  useLayoutEffect(() => {
    const { style } = element.current!
    if (!isDrawn) style.height = heights.get(key) ?? '0'
    const frame = requestAnimationFrame(() => {
      if (!heights.has(key)) heights.set(key, usual)
      style.height = isDrawn ? '' : heights.get(key)!
    })
    return () => cancelAnimationFrame(frame)
  }, [isDrawn, heights, key, usual])

  useEffect(
    () =>
      watch.add(key, element.current!, (isNear, height) => {
        if (height === undefined) {
          // Asked for, and measured at once.
          element.current!.style.height = ''
          return setDrawn(isNear)
        }
        if (!isNear && height > 0) heights.set(key, `${height}px`)
        startTransition(() => setDrawn(isNear))
      }),
    [watch, heights, key],
  )

  return (
    <div ref={element} className={styles.section} data-section={key}>
      {isDrawn &&
        messages.map((message) => (
          <div key={message.key} data-message={message.key}>
            <CommonErrorWidget content={message}>
              <GroupChatMessageItem message={message} />
            </CommonErrorWidget>
          </div>
        ))}
    </div>
  )
})
