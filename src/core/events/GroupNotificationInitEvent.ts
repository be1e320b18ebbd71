/** Connected to the messaging service, so notifications can open chats. */
export class GroupNotificationInitEvent {}
