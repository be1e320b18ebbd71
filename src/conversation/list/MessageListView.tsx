import { observer } from 'mobx-react-lite'
import { memo, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { messagesPerScreen } from '../../model/message/GroupMessaging'
import { nextPaint } from '../../ui/screen/nextPaint'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { GroupChatMessageItem } from '../bubbles/GroupChatMessageItem'
import { useConversation } from '../Conversation'
import styles from './MessageListView.module.css'
import { MessageLiveRegion } from './MessageLiveRegion'
import type { MessageScroller } from './MessageScroller'
import type { MessageSection, MessageSectionGroup, MessageSections } from './MessageSections'
import type { NearViewportObserver } from './NearViewportObserver'
import { ScrollToNewestButton } from './ScrollToNewestButton'

/** A row's usual height, for those not drawn yet; in design units. */
const estimatedRowHeight = 92

interface Props {
  sections: MessageSections
  scroller: MessageScroller
}

/** All loaded messages of the conversation, the newest at the bottom. */
export const MessageListView = observer(function MessageListView({ sections, scroller }: Props) {
  const { history, messageList } = useConversation().controller
  const view = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => scroller.attach(view.current!), [scroller])

  const { allSections } = sections
  const [isLate, setLate] = useState(false)
  useEffect(() => {
    void nextPaint().then(() => setLate(messageList.length === 0))
  }, [messageList])
  // A short list would only jump when the sign comes and goes.
  const mayGoOn = !history.noMoreHistory && messageList.length > messagesPerScreen
  return (
    <div className={styles.area}>
      <div ref={view} className={styles.view}>
        <div
          className={styles.list}
          data-in-part={history.isPartiallyLoaded || undefined}
          data-late={(isLate && allSections.length > 0) || undefined}
        >
          {mayGoOn && (
            // Keeps its place also when it is empty: nothing may move under the finger.
            <div className={styles.loading}>{history.isLoadingHistory && <Spinner size={18} />}</div>
          )}
          {sections.sectionGroups.map((chapter) => (
            <SectionGroupView
              key={chapter.key}
              sectionGroup={chapter}
              sections={sections}
              scroller={scroller}
            />
          ))}
        </div>
      </div>
      {isLate && allSections.length === 0 && history.isLoadingHistory && (
        <div className={styles.waiting}>
          <Spinner size={24} />
        </div>
      )}
      <ScrollToNewestButton scroll={scroller} />
      <MessageLiveRegion />
    </div>
  )
})

interface SectionGroupProps {
  sectionGroup: MessageSectionGroup
  sections: MessageSections
  scroller: MessageScroller
}

/** Very far from the screen it is a single box of the same height, however many sections it has. */
const SectionGroupView = memo(function Chapter({
  sectionGroup,
  sections: { allSections },
  scroller,
}: SectionGroupProps) {
  const element = useRef<HTMLDivElement>(null)
  const [farHeight, setFarHeight] = useState<number>()
  const heights = useRef(new Map<number, string>())
  const { key } = sectionGroup
  useEffect(
    () =>
      scroller.groupObserver.observe(key, element.current!, (isNear, height) => {
        const change = () => setFarHeight(isNear ? undefined : height)
        if (height === undefined) change()
        else startTransition(change)
      }),
    [scroller, key],
  )
  return (
    <div ref={element} data-chapter={key} style={{ height: farHeight }}>
      {farHeight === undefined &&
        sectionGroup.sections.map((section) => (
          <SectionView
            key={section.key}
            section={section}
            observer={scroller.sectionObserver}
            heightCache={heights.current}
            isInitiallyRendered={allSections.indexOf(section) >= allSections.length - 3}
          />
        ))}
    </div>
  )
})

interface SectionProps {
  section: MessageSection
  observer: NearViewportObserver
  /** Of the chapter's sections while they are empty; they outlive the sections. */
  heightCache: Map<number, string>
  isInitiallyRendered: boolean
}

/**
 * Far from the screen it is an empty box of the same height. Whatever makes it higher or lower waits for the next frame:
 * when the page is measured between two frames, Chrome takes such a change for a part of the scrolling.
 */
const SectionView = memo(function Section({
  section,
  observer,
  heightCache,
  isInitiallyRendered,
}: SectionProps) {
  const element = useRef<HTMLDivElement>(null)
  const [isDrawn, setDrawn] = useState(isInitiallyRendered)
  const { key, messages } = section
  const usual = `calc(${messages.length * estimatedRowHeight} * var(--u))`

  useLayoutEffect(() => {
    const { style } = element.current!
    if (!isDrawn) style.height = heightCache.get(key) ?? '0'
    const frame = requestAnimationFrame(() => {
      if (!heightCache.has(key)) heightCache.set(key, usual)
      style.height = isDrawn ? '' : heightCache.get(key)!
    })
    return () => cancelAnimationFrame(frame)
  }, [isDrawn, heightCache, key, usual])

  useEffect(
    () =>
      observer.observe(key, element.current!, (isNear, height) => {
        if (height === undefined) {
          // Asked for, and measured at once.
          element.current!.style.height = ''
          return setDrawn(isNear)
        }
        if (!isNear && height > 0) heightCache.set(key, `${height}px`)
        startTransition(() => setDrawn(isNear))
      }),
    [observer, heightCache, key],
  )

  return (
    <div ref={element} className={styles.section} data-section={key}>
      {isDrawn &&
        messages.map((message) => (
          <div key={message.key} data-message={message.key}>
            <CommonErrorWidget resetKey={message}>
              <GroupChatMessageItem message={message} />
            </CommonErrorWidget>
          </div>
        ))}
    </div>
  )
})
