import { isIOS } from '../device/isIOS'
import { appLifecycle } from '../lifecycle/appLifecycle'

/** The user's microphone, whichever it is: when a headset comes or goes, the next one takes over. */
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

  /** False when there is none, or the user doesn't allow it. */
  async open(): Promise<boolean> {
    // An iPhone gives none to an app out of sight, as during a phone call.
    if (isIOS()) await new Promise<void>(appLifecycle.whenVisible)
    const track = this.isClosed ? undefined : await openTrack()
    if (this.isClosed) track?.stop()
    if (this.isClosed) return false
    this.track?.stop()
    this.track = track
    track?.addEventListener('ended', () => this.track === track && void this.open())
    this.deviceIds = await getMicrophoneIds()
    // The user may have left meanwhile, or another microphone has taken over.
    if (this.track !== track) return this.track !== undefined
    this.onChange(track)
    return track !== undefined
  }

  /** Opens it anew when the phone has silenced it; one that is only switched off stays as it is. */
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
    const inputs = await getMicrophoneIds()
    if (inputs === this.deviceIds || this.isClosed) return
    this.deviceIds = inputs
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
