import { page } from '../core/navigator/page'
import type { VoiceCall } from './call/VoiceCall'

/** The members and controls of a call. The back button doesn't close this page, only its own buttons do. */
export const callPage = page<{ call: VoiceCall }>(
  '/GroupChatRoomPage',
  async () => (await import('./lazyCallModules')).GroupChatRoomPage,
  { isDismissible: false },
)
