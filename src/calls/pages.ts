import { page } from '../core/navigator/page'
import type { VoiceCall } from './call/VoiceCall'

/** One call, full of faces. Back leaves it open: it is left by its own buttons. */
export const groupChatRoomPage = page<{ call: VoiceCall }>(
  '/GroupChatRoomPage',
  async () => (await import('./lazyCallModules')).GroupChatRoomPage,
  { isDismissible: false },
)
