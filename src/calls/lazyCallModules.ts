// Loaded with the first call.
export { VoiceCall } from './call/VoiceCall'
export { switchCallDialog } from './callDialogs'
export { CallFloatingButtonWidget } from './floating/CallFloatingButtonWidget'
export { IncomingCall } from './invitation/IncomingCall'
export { GroupChatRoomPage } from './room/GroupChatRoomPage'
