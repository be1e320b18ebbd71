/** The signed-in user's avatar has changed. The new one is already stored. */
export class AgoraAvatarEvent {}
