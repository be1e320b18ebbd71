/** A call that the user was in is over: whoever shows the groups' calls looks again. */
export class RtcEvent {}
