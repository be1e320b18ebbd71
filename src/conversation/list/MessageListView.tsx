import { observer } from 'mobx-react-lite'
import { memo, startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { messagesPerScreen } from '../../model/message/GroupMessaging'
import { nextPaint } from '../../ui/screen/nextPaint'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { Spinner } from '../../ui/widgets/Spinner'
import { GroupChatMessageItem } from '../bubbles/GroupChatMessageItem'
import { useConversation } from '../Conversation'
import type { MessageChunk, MessageChunkGroup, MessageChunks } from './MessageChunks'
import styles from './MessageListView.module.css'
import { MessageLiveRegion } from './MessageLiveRegion'
import type { MessageScroller } from './MessageScroller'
import type { NearViewportObserver } from './NearViewportObserver'
import { ScrollToNewestButton } from './ScrollToNewestButton'

/** Estimated height of rows that haven't been rendered yet, in design units. */
const estimatedRowHeight = 92
/** Number of chunks at the newest end that are rendered immediately. */
const initialChunkCount = 3

interface Props {
  chunks: MessageChunks
  scroller: MessageScroller
}

/** All loaded messages of the conversation, the newest at the bottom. */
export const MessageListView = observer(function MessageListView({ chunks, scroller }: Props) {
  const { history, messageList } = useConversation().controller
  const view = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => scroller.attach(view.current!), [scroller])

  const { allChunks } = chunks
  // True if the first frame showed no messages. Then a spinner appears, and the messages fade in.
  const [wasEmptyAtFirst, setWasEmptyAtFirst] = useState(false)
  useEffect(() => {
    void nextPaint().then(() => setWasEmptyAtFirst(messageList.length === 0))
  }, [messageList])
  // In a short list, the messages would jump whenever the loading indicator appears or disappears.
  const hasLoadingRow = !history.noMoreHistory && messageList.length > messagesPerScreen
  const isEmpty = allChunks.length === 0
  return (
    <div className={styles.area}>
      <div ref={view} className={styles.view}>
        <div
          className={styles.list}
          data-in-part={history.isPartiallyLoaded || undefined}
          data-late={(wasEmptyAtFirst && !isEmpty) || undefined}
        >
          {hasLoadingRow && (
            // Takes up space even without the spinner, so that nothing moves under the finger.
            <div className={styles.loading}>{history.isLoadingHistory && <Spinner size={18} />}</div>
          )}
          {chunks.chunkGroups.map((chunkGroup) => (
            <ChunkGroupView
              key={chunkGroup.key}
              chunkGroup={chunkGroup}
              chunks={chunks}
              scroller={scroller}
            />
          ))}
        </div>
      </div>
      {wasEmptyAtFirst && isEmpty && history.isLoadingHistory && (
        <div className={styles.waiting}>
          <Spinner size={24} />
        </div>
      )}
      <ScrollToNewestButton scroller={scroller} />
      <MessageLiveRegion />
    </div>
  )
})

interface ChunkGroupProps {
  chunkGroup: MessageChunkGroup
  chunks: MessageChunks
  scroller: MessageScroller
}

/** A group of chunks. Very far from the viewport, it is a single empty box of the same height. */
const ChunkGroupView = memo(function ChunkGroupView({
  chunkGroup,
  chunks: { allChunks },
  scroller,
}: ChunkGroupProps) {
  const element = useRef<HTMLDivElement>(null)
  const [farHeight, setFarHeight] = useState<number>()
  const heightCache = useRef(new Map<number, string>())
  const { key } = chunkGroup
  useEffect(
    () =>
      scroller.chunkGroupObserver.observe(key, element.current!, (isNear, height) => {
        const updateHeight = () => setFarHeight(isNear ? undefined : height)
        if (height === undefined) updateHeight()
        else startTransition(updateHeight)
      }),
    [scroller, key],
  )
  return (
    <div ref={element} data-chunk-group={key} style={{ height: farHeight }}>
      {farHeight === undefined &&
        chunkGroup.chunks.map((chunk) => (
          <ChunkView
            key={chunk.key}
            chunk={chunk}
            observer={scroller.chunkObserver}
            heightCache={heightCache.current}
            isInitiallyRendered={allChunks.indexOf(chunk) >= allChunks.length - initialChunkCount}
          />
        ))}
    </div>
  )
})

interface ChunkProps {
  chunk: MessageChunk
  observer: NearViewportObserver
  /** Heights of the group's empty chunks, by key. Kept when the chunks are unmounted. */
  heightCache: Map<number, string>
  isInitiallyRendered: boolean
}

/**
 * A few consecutive messages. Far from the viewport, this is an empty box of the same height. Height changes wait for
 * the next frame, because Chrome counts a change as scrolling if the page is measured between two frames.
 */
const ChunkView = memo(function ChunkView({ chunk, observer, heightCache, isInitiallyRendered }: ChunkProps) {
  const element = useRef<HTMLDivElement>(null)
  const [isRendered, setRendered] = useState(isInitiallyRendered)
  const { key, messages } = chunk
  const estimatedHeight = `calc(${messages.length * estimatedRowHeight} * var(--u))`

  useLayoutEffect(() => {
    const { style } = element.current!
    if (!isRendered) style.height = heightCache.get(key) ?? '0'
    const frame = requestAnimationFrame(() => {
      if (!heightCache.has(key)) heightCache.set(key, estimatedHeight)
      style.height = isRendered ? '' : heightCache.get(key)!
    })
    return () => cancelAnimationFrame(frame)
  }, [isRendered, heightCache, key, estimatedHeight])

  useEffect(
    () =>
      observer.observe(key, element.current!, (isNear, height) => {
        if (height === undefined) {
          // Called by `renderNow`, whose caller measures the list right afterwards.
          element.current!.style.height = ''
          return setRendered(isNear)
        }
        if (!isNear && height > 0) heightCache.set(key, `${height}px`)
        startTransition(() => setRendered(isNear))
      }),
    [observer, heightCache, key],
  )

  return (
    <div ref={element} className={styles.chunk} data-chunk={key}>
      {isRendered &&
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
