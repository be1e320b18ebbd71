/** The signed-in user has another picture, which is stored already. */
export class AgoraAvatarEvent {}
