// What comes to the phone with the first call.
export { VoiceCall } from './call/VoiceCall'
export { hangUpDialog } from './callDialogs'
export { CallFloatingButtonWidget } from './floating/CallFloatingButtonWidget'
export { Invitation } from './invitation/Invitation'
export { GroupChatRoomPage } from './room/GroupChatRoomPage'
