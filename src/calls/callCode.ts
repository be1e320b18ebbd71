// What comes to the phone with the first call.
export { VoiceCall } from './call/VoiceCall'
export { hangUpDialog } from './callDialogs'
export { Invitation } from './invitation/Invitation'
