/** There is a connection to the messaging service: a chat can be opened from a notification. */
export class GroupNotificationInitEvent {}
