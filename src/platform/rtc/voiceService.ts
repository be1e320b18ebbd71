import type { VoiceService } from './VoiceChannel'
import { WebVoiceChannel } from './WebVoiceChannel'

/** The meeting point is where the app is. */
export const voiceService: VoiceService = {
  open: (place, events) =>
    new WebVoiceChannel(`${location.origin.replace(/^http/, 'ws')}/rtc`, place, events),
}
