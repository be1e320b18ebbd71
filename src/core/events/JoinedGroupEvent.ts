/** The user has become a member of the group, perhaps anew. Nobody announces what was said in it before. */
export class JoinedGroupEvent {
  constructor(readonly imGroupId: string) {}
}
