/*
 * Draws the photos and videos of a game's conversation, both those attached to messages and those
 * generated for the story. The items work out addresses, sizes and options from the message and
 * leave the rest to MediaTile, which picks a thumbnail, falls back when it fails and opens the
 * media viewer on a tap. Text sent along with attachments follows in a bubble of its own. Some
 * tiles also offer users without a character a way to create one, next to the media or in the
 * viewer.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import { openGameAvatarPage } from '../../../routes/openGameAvatarPage'
import { gameAvatarPage } from '../../../routes/pages'
import { scaledLength } from '../../../ui/look/scaledLength'
import { MediaPreviewActionWidget } from '../../../ui/media/preview/MediaPreviewActionWidget'
import type { MediaPreview } from '../../../ui/media/preview/MediaPreviewDialog'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import { svgUrl } from '../../../ui/pictures/svgUrl'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { FailedMediaIcon } from '../../../ui/widgets/images/FailedMediaIcon'
import { ShimmerCacheNetworkImage } from '../../../ui/widgets/images/ShimmerCacheNetworkImage'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { hasUserGameCharacter } from '../../../user/userGameCharacter'
import { VoicePlayerManagerMulti } from '../../../voice/VoicePlayerManagerMulti'
import { useConversation } from '../../Conversation'
import type { BubbleProps } from '../frame/BubbleProps'
import { getAspectRatio } from '../MediaCard'
import { openInMediaViewer } from '../openInMediaViewer'
import { TextBubble } from '../text/TextBubble'
import styles from './GameMediaItems.module.css'

/** Photos sent by a player. */
export const GameImageItem = observer(function GameImageItem({ message }: BubbleProps) {
  const { body } = message
  if (body.kind !== 'files') return null
  const { images } = body
  const columns = Math.min(images.length, 3)
  // Several columns share 200 with a gap of 4 between them: two photos get (200 - 4) / 2 = 98
  // each, three or more get (200 - 8) / 3 = 64. A single photo takes the full 200.
  const side = columns === 1 ? 200 : (200 - 4 * (columns - 1)) / columns
  return (
    <>
      <div className={styles.photos}>
        {images.map(({ attachment_url: url = '', attachment_thumbail_url: thumbnail }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: one photo may be sent twice
          <MediaTile key={index} url={url} thumbnailUrl={thumbnail || url} width={side} height={side} />
        ))}
        {images.length === 1 && <CreateCharacterButton />}
      </div>
      {message.content && <TextBubble message={message} />}
    </>
  )
})

export const GameVideoItem = observer(function GameVideoItem({ message }: BubbleProps) {
  const { body } = message
  if (body.kind !== 'files') return null
  return (
    <>
      {body.videos.map(({ attachment_url: url = '', attachment_thumbail_url: image = '' }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: one video may be sent twice
        <MediaTile key={index} url={url} thumbnailUrl={image} isVideo width={200} height={150} />
      ))}
      {message.content && <TextBubble message={message} />}
    </>
  )
})

/** An image that was generated for the story. */
export const GameAigcImageItem = observer(function GameAigcImageItem({ message }: BubbleProps) {
  // Without output the address is empty, and MediaTile then ignores taps.
  const { uri = '', thumbnail_uri: thumbnail } = message.output_params ?? {}
  return (
    <div className={styles.made}>
      <MediaTile
        url={uri}
        thumbnailUrl={thumbnail || uri}
        onOpen={() => VoicePlayerManagerMulti.instance.stop()}
        {...sizeOf(message.output_params)}
      />
    </div>
  )
})

/** A video that was generated for the story, or its first frame while it is still being generated. */
export const GameAigcVideoItem = observer(function GameAigcVideoItem({ message }: BubbleProps) {
  const { uri = '', type, first_frame, cover, video_status: isReady } = message.output_params ?? {}
  // In this state uri is the address of a still image, so the tile is treated as an image and gets
  // no play icon.
  const isGenerating = type === 'first_frame_image'
  // A finished video without either picture gets '', which makes MediaTile take the thumbnail from
  // the video itself.
  const image = isGenerating ? uri : (first_frame ?? cover ?? '')
  return (
    <div className={styles.made}>
      <MediaTile
        url={uri}
        thumbnailUrl={image}
        isVideo={!isGenerating}
        viewerOptions={{ customBottomActions: () => <CreateCharacterViewerAction /> }}
        {...sizeOf(message.output_params)}
      >
        {isGenerating && (
          <span className={styles.veil}>
            {!isReady && `${S.current.videoIsBeingGenerated}\n${S.current.aboutMinutes}`}
          </span>
        )}
      </MediaTile>
      <CreateCharacterButton />
    </div>
  )
})

/** Lets users without a character create one, so that they appear in the next videos. */
const CreateCharacterButton = observer(function CreateCharacterButton() {
  if (hasUserGameCharacter()) return null
  return (
    <button
      type="button"
      className={styles.role}
      aria-label={S.current.createCharacter}
      onClick={(event) => {
        // Keeps the click from handlers of the elements around the button, so that it does no more
        // than open the page.
        event.stopPropagation()
        void gameAvatarPage.open()
      }}
    >
      <SvgIcon name="ic_add_role" size={24} />
    </button>
  )
})

/** `CreateCharacterButton` for the media viewer. Stays when the user has a character, but without the dot. */
const CreateCharacterViewerAction = observer(function CreateCharacterViewerAction() {
  return (
    <MediaPreviewActionWidget
      className={styles.roleAction}
      label={S.current.createCharacter}
      onTap={() => openGameAvatarPage(AnalyticEvent.avatarMultimodalPageClick)}
    >
      <SvgIcon name="ic_add_role" size={24} />
      {!hasUserGameCharacter() && <i />}
    </MediaPreviewActionWidget>
  )
})

interface MediaTileProps {
  url: string
  thumbnailUrl: string
  isVideo?: boolean
  /** Called before the media viewer opens. */
  onOpen?: () => void
  viewerOptions?: Partial<MediaPreview>
  /**
   * Unscaled, like the height. MediaTile scales its own box and passes the plain numbers to the
   * widgets inside.
   */
  width: number
  height: number
  children?: React.ReactNode
}

/**
 * The rest object collects what isn't named before it, which is width and height. A new prop must
 * be named here too, or it would be spread into the image widgets.
 */
function MediaTile({ url, thumbnailUrl, isVideo, onOpen, viewerOptions, children, ...size }: MediaTileProps) {
  const conversation = useConversation()
  const open = () => {
    // With nothing to open, onOpen mustn't run either: for generated images it stops the voice
    // player.
    if (!url) return
    onOpen?.()
    openInMediaViewer(conversation, url, viewerOptions)
  }
  // Last resort, shown when a photo can't be loaded, or when neither the given thumbnail nor one
  // from the video itself is available.
  const errorView = (
    <span className={styles.failed}>
      <FailedMediaIcon isVideo={isVideo ?? false} />
    </span>
  )
  // Serves in two places: directly if a video has no thumbnail address, and as the error view if
  // its thumbnail fails to load.
  const videoThumbnail = (
    <VideoThumbnailWidget
      url={url}
      placeholder={<BuildShimmerContainer {...size} />}
      errorWidget={errorView}
      maxWidth={600}
      maxHeight={600}
      {...size}
    />
  )
  return (
    <TapHigh
      className={styles.tile}
      style={{ width: scaledLength(size.width), height: scaledLength(size.height) }}
      aria-label={isVideo ? S.current.video : S.current.image}
      onTap={open}
    >
      {thumbnailUrl || !isVideo ? (
        <ShimmerCacheNetworkImage
          url={thumbnailUrl}
          errorView={isVideo ? videoThumbnail : errorView}
          {...size}
        />
      ) : (
        videoThumbnail
      )}
      {isVideo && <img className={styles.play} src={svgUrl('ic_design_video')} alt="" />}
      {children}
    </TapHigh>
  )
}

const maxSideLength = 180

/**
 * Fits the media into a square of 180 and keeps its ratio of width to height: a ratio of 1.5 gives
 * 180 by 120, and 0.5 gives 90 by 180.
 */
function sizeOf(output: { width?: number; height?: number } | undefined) {
  const ratio = getAspectRatio(output)
  return { width: maxSideLength * Math.min(1, ratio), height: maxSideLength / Math.max(1, ratio) }
}
