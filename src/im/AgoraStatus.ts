/** Whether chats can reach the messaging service. */
export type AgoraStatus = 'connected' | 'disconnected' | 'network_not_available'
