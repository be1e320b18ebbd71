import { isOnIPhone } from '../device/isOnIPhone'

/** An iPhone plays everything equally loud, whatever it is told. What should be softer is silent there. */
export function setLoudness(player: HTMLMediaElement, volume: number): void {
  player.volume = volume
  player.muted = volume < 1 && isOnIPhone()
}

/** What began in silence is stopped by Safari once it gets its sound, unless by a tap. So the sound is asked for first. */
export function playAt(volume: number, player: HTMLMediaElement): Promise<void> {
  player.muted = false
  const isPlaying = player.play()
  setLoudness(player, volume)
  return isPlaying
}
