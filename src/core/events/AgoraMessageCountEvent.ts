/** The number of unread messages has changed. */
export class AgoraMessageCountEvent {}
