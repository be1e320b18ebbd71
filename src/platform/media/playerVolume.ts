import { isIOS } from '../device/isIOS'

/** iOS ignores the volume, so anything quieter than full volume is muted there. */
export function setPlayerVolume(player: HTMLMediaElement, volume: number): void {
  player.volume = volume
  player.muted = volume < 1 && isIOS()
}

/** Starts playing unmuted: Safari stops media that started muted as soon as it is unmuted without a tap. */
export function playWithVolume(volume: number, player: HTMLMediaElement): Promise<void> {
  player.muted = false
  const playing = player.play()
  setPlayerVolume(player, volume)
  return playing
}
