// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { navigator } from '../core/navigator/Navigator'
import { openTestAgora } from '../im/testing/openTestAgora'
import { JumpUtils } from './JumpUtils'

// Checks how `JumpUtils` stacks chat pages on the navigator: four jumps leave three pages, because
// the second 'im1' finds that conversation already on top.
test('opens a conversation a second time only if another one covers it', async () => {
  const { agora } = await openTestAgora()
  void navigator.push({ name: '/', kind: 'page', render: () => null })
  for (const id of ['im1', 'im1', 'im2', 'im1']) void JumpUtils.jumpToGroupChat(agora.getGroup(id))
  // Skips the '/' page pushed first.
  expect(navigator.stack.slice(1).map(({ props }) => props)).toEqual(
    ['im1', 'im2', 'im1'].map((id) => ({ group: agora.getGroup(id) })),
  )
})
