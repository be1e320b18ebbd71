import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import { createCharacter } from '../../../routes/createCharacter'
import { createGameCharacterPage } from '../../../routes/pages'
import { units } from '../../../ui/look/units'
import { MediaPreviewActionWidget } from '../../../ui/media/preview/MediaPreviewActionWidget'
import type { MediaPreview } from '../../../ui/media/preview/MediaPreviewDialog'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import { picture } from '../../../ui/pictures/picture'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { ErrorIcon } from '../../../ui/widgets/images/ErrorIcon'
import { ShimmerCacheNetworkImage } from '../../../ui/widgets/images/ShimmerCacheNetworkImage'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { hasUserGameCharacter } from '../../../user/userGameCharacter'
import { VoicePlayerManagerMulti } from '../../../voice/VoicePlayerManagerMulti'
import { useConversation } from '../../Conversation'
import type { BodyProps } from '../frame/BodyProps'
import { ratioOf } from '../MediaCard'
import { openMedia } from '../openMedia'
import { TextBody } from '../text/TextBody'
import styles from './GameMediaItems.module.css'

/** What a player shows the others. */
export const GameImageItem = observer(function GameImageItem({ message }: BodyProps) {
  const { body } = message
  if (body.kind !== 'files') return null
  const { photos } = body
  const columns = Math.min(photos.length, 3)
  const side = columns === 1 ? 200 : (200 - 4 * (columns - 1)) / columns
  return (
    <>
      <div className={styles.photos}>
        {photos.map(({ attachment_url: url = '', attachment_thumbail_url: thumbnail }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: one photo may be sent twice
          <Tile key={index} url={url} image={thumbnail || url} width={side} height={side} />
        ))}
        {photos.length === 1 && <AddRole />}
      </div>
      {message.content && <TextBody message={message} />}
    </>
  )
})

export const GameVideoItem = observer(function GameVideoItem({ message }: BodyProps) {
  const { body } = message
  if (body.kind !== 'files') return null
  return (
    <>
      {body.films.map(({ attachment_url: url = '', attachment_thumbail_url: image = '' }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: one film may be sent twice
        <Tile key={index} url={url} image={image} isFilm width={200} height={150} />
      ))}
      {message.content && <TextBody message={message} />}
    </>
  )
})

/** A picture that was made for the story. */
export const GameAigcImageItem = observer(function GameAigcImageItem({ message }: BodyProps) {
  const { uri = '', thumbnail_uri: thumbnail } = message.output_params ?? {}
  return (
    <div className={styles.made}>
      <Tile
        url={uri}
        image={thumbnail || uri}
        onOpen={() => VoicePlayerManagerMulti.instance.stop()}
        {...sizeOf(message.output_params)}
      />
    </div>
  )
})

/** A film that was made for the story, or the first picture of one that still is being made. */
export const GameAigcVideoItem = observer(function GameAigcVideoItem({ message }: BodyProps) {
  const { uri = '', type, first_frame, cover, video_status: isReady } = message.output_params ?? {}
  const isBeingMade = type === 'first_frame_image'
  const image = isBeingMade ? uri : (first_frame ?? cover ?? '')
  return (
    <div className={styles.made}>
      <Tile
        url={uri}
        image={image}
        isFilm={!isBeingMade}
        inViewer={{ customBottomActions: () => <AddRoleAction /> }}
        {...sizeOf(message.output_params)}
      >
        {isBeingMade && (
          <span className={styles.veil}>
            {!isReady && `${S.current.videoIsBeingGenerated}\n${S.current.aboutMinutes}`}
          </span>
        )}
      </Tile>
      <AddRole />
    </div>
  )
})

/** The next film could show the user, as long as they have given the games no picture of themselves. */
const AddRole = observer(function AddRole() {
  if (hasUserGameCharacter()) return null
  return (
    <button
      type="button"
      className={styles.role}
      aria-label={S.current.createCharacter}
      onClick={(event) => {
        event.stopPropagation()
        void createGameCharacterPage.open()
      }}
    >
      <PictureIcon name="ic_add_role" size={24} />
    </button>
  )
})

/** The same beside what lies open in full. A dot reminds those who haven't done it. */
const AddRoleAction = observer(function AddRoleAction() {
  return (
    <MediaPreviewActionWidget
      className={styles.roleAction}
      label={S.current.createCharacter}
      onTap={() => createCharacter(AnalyticEvent.avatarMultimodalPageClick)}
    >
      <PictureIcon name="ic_add_role" size={24} />
      {!hasUserGameCharacter() && <i />}
    </MediaPreviewActionWidget>
  )
})

interface TileProps {
  url: string
  image: string
  isFilm?: boolean
  /** Before it is shown in full. */
  onOpen?: () => void
  inViewer?: Partial<MediaPreview>
  width: number
  height: number
  children?: React.ReactNode
}

function Tile({ url, image, isFilm, onOpen, inViewer, children, ...size }: TileProps) {
  const conversation = useConversation()
  const open = () => {
    if (!url) return
    onOpen?.()
    openMedia(conversation, url, inViewer)
  }
  const errorView = (
    <span className={styles.failed}>
      <ErrorIcon isFilm={isFilm ?? false} />
    </span>
  )
  const firstPicture = (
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
      style={{ width: units(size.width), height: units(size.height) }}
      aria-label={isFilm ? S.current.video : S.current.image}
      onTap={open}
    >
      {image || !isFilm ? (
        <ShimmerCacheNetworkImage url={image} errorView={isFilm ? firstPicture : errorView} {...size} />
      ) : (
        firstPicture
      )}
      {isFilm && <img className={styles.play} src={picture('ic_design_video')} alt="" />}
      {children}
    </TapHigh>
  )
}

const longestSide = 180

function sizeOf(output: { width?: number; height?: number } | undefined) {
  const ratio = ratioOf(output)
  return { width: longestSide * Math.min(1, ratio), height: longestSide / Math.max(1, ratio) }
}
