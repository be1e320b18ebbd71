import { isIOS } from '../device/isIOS'

/** An iPhone plays everything equally loud, whatever it is told. What should be softer is silent there. */
export function setPlayerVolume(player: HTMLMediaElement, volume: number): void {
  player.volume = volume
  player.muted = volume < 1 && isIOS()
}

/** What began in silence is stopped by Safari once it gets its sound, unless by a tap. So the sound is asked for first. */
export function playWithVolume(volume: number, player: HTMLMediaElement): Promise<void> {
  player.muted = false
  const isPlaying = player.play()
  setPlayerVolume(player, volume)
  return isPlaying
}
