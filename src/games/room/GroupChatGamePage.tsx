/*
 * Creates one `GameRoom` for the lifetime of the page, opens it when the page is mounted and
 * closes it on unmount. Everything visible is derived from that room: the background, the stage
 * with bar, messages and input, and then the layers that come and go with its state. The
 * conversation may be missing at first, so the parts that need it are left out until it exists,
 * and descendants can also read it from the context.
 */
import '@fontsource/dm-serif-display/latin-400.css'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useLayoutEffect, useState } from 'react'
import { ConversationContext } from '../../conversation/Conversation'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { S } from '../../l10n/S'
import type { GameRoomProps } from '../../routes/pages'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GroupGameAudioOverlay } from '../composer/GroupGameAudioOverlay'
import { GameBackground } from './GameBackground'
import { GameBottomBar } from './GameBottomBar'
import { GameLoadingInputLay } from './GameLoadingInputLay'
import { GameMessages } from './GameMessages'
import { GameOldVersionWidget } from './GameOldVersionWidget'
import { GameRoom } from './GameRoom'
import { GameStartAnimationLay } from './GameStartAnimationLay'
import { GameTopBar } from './GameTopBar'
import styles from './GroupChatGamePage.module.css'
import { MultimodalVideoWidget } from './MultimodalVideoWidget'

export const GroupChatGamePage = observer(function GroupChatGamePage(props: GameRoomProps) {
  const page = useOwnRoute()
  // The initializer keeps the first `props` and `page`; later props don't reach the room. Opening
  // is left to the effect, so that rendering alone starts nothing.
  const [room] = useState(() => new GameRoom(props, page))
  useLayoutEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    // Opens before the first paint, to avoid rendering the page without messages first.
    if (room.props.groupId) room.open()
    // In development, React's strict mode runs effects twice, which would create two games.
    else timer = setTimeout(() => room.open())
    // In strict mode this also runs between the two effect runs. Without a `groupId` it clears the
    // first timer before it fires, so just the second one opens the room. With a `groupId` the
    // order is open, close, open, so a closed room has to be able to open again. `close` can also
    // run on a room that was never opened.
    return () => {
      clearTimeout(timer)
      room.close()
    }
  }, [room])
  const { conversation, gameState, isGameLive } = room

  // Messages need a conversation, a live game and a started one, while the bottom bar needs only
  // the first two. A live game that hasn't started therefore shows the fiction notice together
  // with the bottom bar.
  return (
    <ConversationProvider room={room}>
      <div className={styles.room}>
        <CommonErrorWidget resetKey={room.scene}>
          <GameBackground scene={room.scene} />
        </CommonErrorWidget>
        {/* biome-ignore lint/a11y: only closes popups */}
        <div className={styles.stage} onClick={() => room.dismissPopups()}>
          <GameTopBar room={room} />
          {conversation && isGameLive && gameState !== 'notStarted' ? (
            <GameMessages room={room} conversation={conversation} />
          ) : (
            <p className={styles.fiction}>
              <SvgIcon name="game_warning" size={16} />
              {S.current.purelyFictionalForEntertainmentOnly}
            </p>
          )}
          {conversation && isGameLive && (
            <CommonErrorWidget resetKey={room.replySuggestions}>
              <GameBottomBar room={room} conversation={conversation} />
            </CommonErrorWidget>
          )}
        </div>
        {room.showStartAnimation && <GameStartAnimationLay />}
        {room.lockReason && <GameOldVersionWidget room={room} kind={room.lockReason} />}
        <CommonErrorWidget resetKey={room.scene.generatedMedia}>
          <MultimodalVideoWidget media={room.scene.generatedMedia} />
        </CommonErrorWidget>
        <GameLoadingInputLay room={room} />
        {conversation && <GroupGameAudioOverlay pushToTalk={conversation.composer.pushToTalk} />}
      </div>
    </ConversationProvider>
  )
})

/**
 * `children` are created by the page, so when this component alone renders again, React re-renders
 * just those descendants that read the context.
 */
const ConversationProvider = observer(function ConversationProvider({
  room,
  children,
}: {
  room: GameRoom
  children: ReactNode
}) {
  return <ConversationContext value={room.conversation}>{children}</ConversationContext>
})
