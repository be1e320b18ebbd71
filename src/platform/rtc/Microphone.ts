import { isIOS } from '../device/isIOS'
import { appLifecycle } from '../lifecycle/appLifecycle'

/** The user's microphone. Switches to another one when a headset is plugged in or out. */
export class Microphone {
  track: MediaStreamTrack | undefined
  private deviceIds = ''
  private isClosed = false
  private readonly abortController = new AbortController()

  constructor(private readonly onChange: (track: MediaStreamTrack | undefined) => void) {
    navigator.mediaDevices.addEventListener('devicechange', () => void this.handleDeviceChange(), {
      signal: this.abortController.signal,
    })
  }

  /** Resolves to false if there is no microphone or the user denies access. */
  async open(): Promise<boolean> {
    // iOS doesn't open the microphone for a hidden app, for example during a phone call.
    if (isIOS()) await new Promise<void>(appLifecycle.whenVisible)
    const track = this.isClosed ? undefined : await openTrack()
    if (this.isClosed) {
      track?.stop()
      return false
    }
    this.track?.stop()
    this.track = track
    track?.addEventListener('ended', () => {
      if (this.track === track) void this.open()
    })
    this.deviceIds = await getMicrophoneIds()
    // The user may have left the call in the meantime, or another microphone has taken over.
    if (this.track !== track) return this.track !== undefined
    this.onChange(track)
    return track !== undefined
  }

  /** Opens the microphone again if the phone has muted it. Does nothing if only the user has muted it. */
  async reopenIfMuted(): Promise<void> {
    if (!this.track?.muted) return
    this.track.stop()
    await this.open()
  }

  close(): void {
    this.isClosed = true
    this.abortController.abort()
    this.track?.stop()
    this.track = undefined
  }

  private async handleDeviceChange(): Promise<void> {
    const deviceIds = await getMicrophoneIds()
    if (deviceIds === this.deviceIds || this.isClosed) return
    this.deviceIds = deviceIds
    if (this.track) await this.open()
  }
}

async function openTrack(): Promise<MediaStreamTrack | undefined> {
  const audio = { echoCancellation: true, noiseSuppression: true, autoGainControl: true, channelCount: 1 }
  try {
    return (await navigator.mediaDevices.getUserMedia({ audio })).getAudioTracks()[0]
  } catch {
    return undefined
  }
}

async function getMicrophoneIds(): Promise<string> {
  const devices = await navigator.mediaDevices.enumerateDevices()
  return devices.map(({ kind, deviceId }) => (kind === 'audioinput' ? deviceId : '')).join()
}
