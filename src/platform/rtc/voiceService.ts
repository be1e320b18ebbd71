import { backendSockets } from '../backendSockets'
import type { VoiceService } from './VoiceChannel'
import { WebVoiceChannel } from './WebVoiceChannel'

export const voiceService: VoiceService = {
  open: (target, events) => new WebVoiceChannel(backendSockets.urlFor('/rtc'), target, events),
}
