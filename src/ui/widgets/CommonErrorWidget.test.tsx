// @vitest-environment jsdom
import { act, render } from '@testing-library/react'
import { observer } from 'mobx-react-lite'
import { expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { observableFields } from '../../core/observableFields'
import { updateServiceWorker } from '../../platform/serviceWorker/updateServiceWorker'
import { CommonErrorWidget } from './CommonErrorWidget'

// The reload waits for this call, so the mock lets a test decide when it ends.
vi.mock('../../platform/serviceWorker/updateServiceWorker', () => ({ updateServiceWorker: vi.fn() }))

/**
 * `text` has to be observable: the boundary watches the fields of its `resetKey` to learn when a
 * failed child is worth rendering again.
 */
class Message extends observableFields({ text: '' }) {
  constructor(text: string) {
    super()
    this.text = text
  }
}

const Bubble = observer(function Bubble({ message }: { message: Message }) {
  if (message.text === 'bad') throw new Error('This message can not be shown.')
  return <p>{message.text}</p>
})

/**
 * Stands for the state of the network. `Page` reads it on each render, so a change has no effect
 * until something renders `Page` again.
 */
let isCodeMissing = false
function Page() {
  if (isCodeMissing) throw new Error('Failed to fetch dynamically imported module')
  return <p>Here</p>
}

test('hides only the message that fails to render, until it changes or is replaced', () => {
  const [first, second, third] = ['one', 'bad', 'three'].map((text) => new Message(text))
  // With the index as key, a boundary outlives its message. A new message in the same row then
  // arrives as a changed `resetKey`, not as a fresh mount.
  const rows = (messages: (Message | undefined)[]) =>
    messages.map((message, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: rows are reused for other messages
      <CommonErrorWidget key={index} resetKey={message}>
        <Bubble message={message!} />
      </CommonErrorWidget>
    ))
  const { container, rerender } = render(rows([first, second]), { onCaughtError: () => {} })
  const visibleTexts = () => [...container.querySelectorAll('p')].map(({ textContent }) => textContent)
  expect(visibleTexts()).toEqual(['one'])
  // `Bubble` is gone after its error, so it can't react to this itself. The boundary's own
  // reaction on the fields of `resetKey` clears the error.
  act(() => {
    second!.text = 'two'
  })
  expect(visibleTexts()).toEqual(['one', 'two'])
  act(() => {
    second!.text = 'bad'
  })
  expect(visibleTexts()).toEqual(['one'])
  // The second row still holds the error from 'bad'. Replacing its message clears that in
  // `componentDidUpdate`, without any field changing.
  rerender(rows([first, third]))
  expect(visibleTexts()).toEqual(['one', 'three'])
})

const openPage = () =>
  render(
    <CommonErrorWidget onRetry={() => {}}>
      <Page />
    </CommonErrorWidget>,
    { onCaughtError: () => {} },
  ).container

test('loads missing code again on a tap and when the network is back', async () => {
  const triggers = [
    (container: Element) => container.querySelector('button')!.click(),
    () => eventBus.fire(new NetworkStatusEvent(['wifi'])),
  ]
  // Each round mounts a new boundary that fails first, so the second trigger doesn't profit from
  // the first one's success.
  for (const triggerRetry of triggers) {
    isCodeMissing = true
    const container = openPage()
    expect(container.textContent).not.toBe('Here')
    isCodeMissing = false
    await act(async () => triggerRetry(container))
    expect(container.textContent).toBe('Here')
  }
})

// The columns are the test's name, the status of the HEAD request, what happens while the service
// worker updates, and the expected number of reloads.
test.each([
  ['reloads the app', 200, () => {}, 1],
  ["doesn't reload while the server is down", 502, () => {}, 0],
  ["doesn't reload if another page is open by then", 200, () => void page('/Call', () => Page).open(), 0],
  [
    "doesn't reload if the code is loaded by then",
    200,
    () => eventBus.fire(new NetworkStatusEvent(['wifi'])),
    0,
  ],
])('a failed retry %s', async (_, status, actDuringFetch, reloadCount) => {
  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('fetch', async () => new Response(null, { status }))
  // Replaced as soon as the promise below is created. With status 502 the update is never
  // requested, and resolving the promise changes nothing.
  let finishFetch = () => {}
  vi.mocked(updateServiceWorker).mockReturnValue(new Promise((resolve) => (finishFetch = resolve)))
  // The boundary remembers `navigator.top` on the tap and compares it before reloading, so there
  // must be a page to remember.
  void page('/Page', () => Page).open()
  isCodeMissing = true
  const container = openPage()
  // The code is still missing, so this retry fails too. Only a failure that follows a tap leads to
  // the request and a possible reload.
  await act(async () => container.querySelector('button')!.click())
  // Nothing renders `Page` at this point, so the error stays. In the last case the network event
  // retries, now succeeds, and thereby prevents the reload.
  isCodeMissing = false
  await act(async () => actDuringFetch())
  await act(async () => finishFetch())
  expect(reload).toHaveBeenCalledTimes(reloadCount)
  navigator.pop()
})
