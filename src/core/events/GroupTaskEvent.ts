/** The assistant has tasks in hand for the open group. */
export class GroupTaskEvent {}
