// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { AudioPlayerManager } from './AudioPlayerManager'
import { LoopingVideoPlayer } from './LoopingVideoPlayer'

test.each([
  ['audio', () => new AudioPlayerManager()],
  ['video', () => new LoopingVideoPlayer()],
])(
  'on iOS, mutes %s below full volume, and unmutes it later without another tap',
  async (_, createPlayer) => {
    let isMuted = false
    let isTapped = false
    // Safari only plays sound if the player was once unmuted during a tap.
    let isAllowed = false
    vi.stubGlobal('CSS', { supports: () => true })
    // Once granted, the permission is kept by `||=`, so later unmuting needs no tap.
    vi.spyOn(HTMLMediaElement.prototype, 'muted', 'set').mockImplementation((muted) => {
      isMuted = muted
      if (!muted) isAllowed ||= isTapped
    })
    vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
    vi.spyOn(HTMLMediaElement.prototype, 'paused', 'get').mockReturnValue(false)
    // Checks the muted state at the moment of the call, so a player that unmutes first and lowers
    // the volume afterwards is refused before the tap.
    vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async () => {
      if (!isMuted && !isAllowed) throw new DOMException('', 'NotAllowedError')
    })

    const player = createPlayer()
    player.setVolume(0.3)
    await player.play('data:,')
    isTapped = true
    // Listeners run synchronously within `dispatchEvent`, so `isTapped` is true for them but false
    // for anything they postpone.
    document.dispatchEvent(new Event('touchend'))
    isTapped = false
    // The volume of 0.3 is still below 1, so the player must be muted again after its brief
    // unmuting in the tap.
    expect({ isMuted, isAllowed }).toEqual({ isMuted: true, isAllowed: true })
    player.setVolume(1)
    expect(isMuted).toBe(false)
    player.setVolume(0)
    expect(isMuted).toBe(true)
  },
)
