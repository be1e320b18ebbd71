/** A call that the user was in has ended, so views that show the groups' calls need to refresh. */
export class RtcEvent {}
