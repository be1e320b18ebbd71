/*
 * Connects the voice service to the back end's `/rtc` socket; `open` doesn't join yet.
 */
import { backendSocketUrls } from '../backendSocketUrls'
import type { VoiceService } from './VoiceChannel'
import { WebVoiceChannel } from './WebVoiceChannel'

export const voiceService: VoiceService = {
  open: (target, events) => new WebVoiceChannel(backendSocketUrls.forPath('/rtc'), target, events),
}
