/*
 * Demonstrates sound playback, film thumbnails and a film player that changes its source.
 * SoundAndFilm waits for two sample films and then offers a thumbnail of the first and a scene
 * button for each. The film player is the shared videoPlayerManager, while Player creates an audio
 * player of its own. Both components release their player when they unmount.
 */
import { useEffect, useState } from 'react'
import { GameBgVideoLay } from '../../../games/room/GameBgVideoLay'
import { AudioPlayerManager, type PlayerStatus } from '../../../platform/media/AudioPlayerManager'
import { videoPlayerManager } from '../../../platform/media/VideoPlayerManager'
import { VideoThumbnailWidget } from '../../../ui/media/video/VideoThumbnailWidget'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { ErrorIcon } from '../../../ui/widgets/images/ErrorIcon'
import { Piece } from '../Exhibit'
import { sampleFilm, sampleSound } from './samples'

const button = { type: 'outlined', borderWidth: 1, padding: [8, 16] } as const
const box = { width: 160, height: 90 }

/**
 * The list of films is empty until both are ready. Until then films[0] is undefined and `url &&`
 * skips that thumbnail, while 'data:,nothing' is tried at once and has no film to show.
 */
function SoundAndFilm() {
  const [films, setFilms] = useState<string[]>([])
  useEffect(() => {
    // Promise.all keeps the order of its input, so Scene 1 is sampleFilm(200) and Scene 2 is
    // sampleFilm(320), whichever finishes first.
    void Promise.all([sampleFilm(200), sampleFilm(320)]).then(setFilms)
    return () => videoPlayerManager.scheduleDispose()
  }, [])
  return (
    <>
      <Piece name="AudioPlayerManager">
        <Player />
      </Piece>
      <Piece name="VideoThumbnailWidget: there, and no film">
        {[films[0], 'data:,nothing'].map(
          (url) =>
            url && (
              <VideoThumbnailWidget
                key={url}
                url={url}
                {...box}
                placeholder={<BuildShimmerContainer {...box} />}
                errorWidget={
                  <div style={box}>
                    <ErrorIcon />
                  </div>
                }
              />
            ),
        )}
      </Piece>
      <Piece name="videoPlayerManager: one player, scene after scene">
        <div style={{ width: '100%', height: 200, borderRadius: 12, overflow: 'hidden' }}>
          <GameBgVideoLay />
        </div>
        {films.map((url, scene) => (
          <CustomButton
            key={url}
            {...button}
            onPressed={() => void videoPlayerManager.changeVideoSource(url)}
          >
            Scene {scene + 1}
          </CustomButton>
        ))}
      </Piece>
    </>
  )
}

function Player() {
  const [player, setPlayer] = useState<AudioPlayerManager>()
  const [status, setStatus] = useState<PlayerStatus>('stopped')
  // Held in state so that later renders, such as those after a status change, keep the same URL.
  const [url] = useState(sampleSound)
  // The player is created after the first render, which is why the buttons use `player?.` and do
  // nothing before then. Status changes go straight into React state and appear in the output
  // element.
  useEffect(() => {
    const player = new AudioPlayerManager()
    player.onStatusChanged = setStatus
    setPlayer(player)
    return () => player.dispose()
  }, [])
  return (
    <>
      <CustomButton {...button} onPressed={() => void player?.play(url)}>
        Play
      </CustomButton>
      <CustomButton {...button} onPressed={() => void player?.pause()}>
        Pause
      </CustomButton>
      <CustomButton {...button} onPressed={() => void player?.resume()}>
        Resume
      </CustomButton>
      <output>{status}</output>
    </>
  )
}

export const exhibit = { title: 'Sound and film', render: () => <SoundAndFilm /> }
