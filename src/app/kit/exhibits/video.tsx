/*
 * Demonstrates the media players with sound and film that the browser generates on the spot. The
 * scene buttons switch the source of one shared background player. The audio example instead owns
 * its player while it is mounted, and shows the status that the player reports.
 */
import { useEffect, useState } from 'react'
import { GameBgVideoLay } from '../../../games/room/GameBgVideoLay'
import { AudioPlayerManager, type PlayerStatus } from '../../../platform/media/AudioPlayerManager'
import { gameBackgroundVideo } from '../../../platform/media/VideoPlayerManager'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { FailedMediaIcon } from '../../../ui/widgets/images/FailedMediaIcon'
import { Example } from '../Exhibit'
import { createSampleAudio, createSampleVideo } from './sampleMedia'

const buttonProps = { type: 'outlined', borderWidth: 1, padding: [8, 16] } as const
/**
 * Shared by the thumbnail, its placeholder and its error box, so that all three take up the same
 * space.
 */
const thumbnailSize = { width: 160, height: 90 }

function AudioAndVideo() {
  // Empty until both recordings are done, at least a second after mounting. Until then
  // `videoUrls[0]` is undefined, so only the failing thumbnail is rendered, and no scene buttons.
  const [videoUrls, setVideoUrls] = useState<string[]>([])
  useEffect(() => {
    void Promise.all([createSampleVideo(200), createSampleVideo(320)]).then(setVideoUrls)
    // The player is a module-level object that outlives this component, so leaving the exhibit has
    // to ask for its disposal.
    return () => gameBackgroundVideo.scheduleDispose()
  }, [])
  return (
    <>
      <Example name="AudioPlayerManager">
        <AudioPlayerExample />
      </Example>
      <Example name="VideoThumbnailWidget: loaded and failed">
        {[videoUrls[0], 'data:,nothing'].map(
          (url) =>
            url && (
              <VideoThumbnailWidget
                key={url}
                url={url}
                {...thumbnailSize}
                placeholder={<BuildShimmerContainer {...thumbnailSize} />}
                errorWidget={
                  <div style={thumbnailSize}>
                    <FailedMediaIcon />
                  </div>
                }
              />
            ),
        )}
      </Example>
      <Example name="gameBackgroundVideo: one player for all scenes">
        <div style={{ width: '100%', height: 200, borderRadius: 12, overflow: 'hidden' }}>
          <GameBgVideoLay />
        </div>
        {videoUrls.map((url, scene) => (
          <CustomButton
            key={url}
            {...buttonProps}
            onPressed={() => void gameBackgroundVideo.changeVideoSource(url)}
          >
            Scene {scene + 1}
          </CustomButton>
        ))}
      </Example>
    </>
  )
}

function AudioPlayerExample() {
  // Undefined during the first render, because the effect creates the player; hence `player?.` in
  // the buttons.
  const [player, setPlayer] = useState<AudioPlayerManager>()
  const [status, setStatus] = useState<PlayerStatus>('stopped')
  // Passed uncalled, so that React runs it only for the initial state. Calling it here would build
  // another WAV blob and URL on every render.
  const [url] = useState(createSampleAudio)
  useEffect(() => {
    const player = new AudioPlayerManager()
    player.onStatusChanged = setStatus
    setPlayer(player)
    return () => player.dispose()
  }, [])
  return (
    <>
      <CustomButton {...buttonProps} onPressed={() => void player?.play(url)}>
        Play
      </CustomButton>
      <CustomButton {...buttonProps} onPressed={() => void player?.pause()}>
        Pause
      </CustomButton>
      <CustomButton {...buttonProps} onPressed={() => void player?.resume()}>
        Resume
      </CustomButton>
      <output>{status}</output>
    </>
  )
}

/**
 * Returns an element instead of calling `AudioAndVideo()`, which would run its hooks in whatever
 * component calls `render`.
 */
export const exhibit = { title: 'Sound and film', render: () => <AudioAndVideo /> }
