// @vitest-environment jsdom
import { act, render } from '@testing-library/react'
import { observer } from 'mobx-react-lite'
import { expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { observableFields } from '../../core/observableFields'
import { fetchNewVersion } from '../../platform/serviceWorker/fetchNewVersion'
import { CommonErrorWidget } from './CommonErrorWidget'

vi.mock('../../platform/serviceWorker/fetchNewVersion', () => ({ fetchNewVersion: vi.fn() }))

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

let isLost = false
function Page() {
  if (isLost) throw new Error('Failed to fetch dynamically imported module')
  return <p>Here</p>
}

test('what fails is left out alone, until it says something else', () => {
  const [first, second, third] = ['one', 'bad', 'three'].map((text) => new Message(text))
  const rows = (messages: (Message | undefined)[]) =>
    messages.map((message, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a row can go over to another message
      <CommonErrorWidget key={place} resetKey={message}>
        <Bubble message={message!} />
      </CommonErrorWidget>
    ))
  const { container, rerender } = render(rows([first, second]), { onCaughtError: () => {} })
  const shown = () => [...container.querySelectorAll('p')].map(({ textContent }) => textContent)
  expect(shown()).toEqual(['one'])
  act(() => {
    second!.text = 'two'
  })
  expect(shown()).toEqual(['one', 'two'])
  act(() => {
    second!.text = 'bad'
  })
  expect(shown()).toEqual(['one'])
  rerender(rows([first, third]))
  expect(shown()).toEqual(['one', 'three'])
})

const openPage = () =>
  render(
    <CommonErrorWidget onRetry={() => {}}>
      <Page />
    </CommonErrorWidget>,
    { onCaughtError: () => {} },
  ).container

test('code that did not arrive is tried again in its place', async () => {
  const ways = [
    (shown: Element) => shown.querySelector('button')!.click(),
    () => eventBus.fire(new NetworkStatusEvent(['wifi'])),
  ]
  for (const tryAgain of ways) {
    isLost = true
    const shown = openPage()
    expect(shown.textContent).not.toBe('Here')
    isLost = false
    await act(async () => tryAgain(shown))
    expect(shown.textContent).toBe('Here')
  }
})

test.each([
  ['starts the app anew', 200, () => {}, 1],
  ['changes nothing while the server is down', 502, () => {}, 0],
  ['leaves whoever has gone on where they are', 200, () => void page('/Call', () => Page).open(), 0],
  [
    'leaves the page alone that has come meanwhile',
    200,
    () => eventBus.fire(new NetworkStatusEvent(['wifi'])),
    0,
  ],
])('a tap in vain %s', async (_, status, meanwhile, starts) => {
  const reload = vi.fn()
  vi.stubGlobal('location', { reload })
  vi.stubGlobal('fetch', async () => new Response(null, { status }))
  let arrive = () => {}
  vi.mocked(fetchNewVersion).mockReturnValue(new Promise((resolve) => (arrive = resolve)))
  void page('/Page', () => Page).open()
  isLost = true
  const shown = openPage()
  await act(async () => shown.querySelector('button')!.click())
  isLost = false
  await act(async () => meanwhile())
  await act(async () => arrive())
  expect(reload).toHaveBeenCalledTimes(starts)
  navigator.pop()
})
