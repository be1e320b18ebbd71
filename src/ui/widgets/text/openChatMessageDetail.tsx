/*
 * Pushes a dialog route that renders the given content inside `ChatMessageDetail`, without waiting
 * for the push to settle.
 */
import type { ReactNode } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { ChatMessageDetail } from './ChatMessageDetail'

export function openChatMessageDetail(text: ReactNode): void {
  void navigator.push({
    name: '/ChatMessageDetail',
    kind: 'dialog',
    render: () => <ChatMessageDetail>{text}</ChatMessageDetail>,
  })
}
