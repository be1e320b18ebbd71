// @vitest-environment jsdom
import { act, render } from '@testing-library/react'
import { observer } from 'mobx-react-lite'
import { expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { observed } from '../../core/observed'
import { fetchNewVersion } from '../../platform/serviceWorker/fetchNewVersion'
import { CommonErrorWidget } from './CommonErrorWidget'

vi.mock('../../platform/serviceWorker/fetchNewVersion', () => ({
  fetchNewVersion: vi.fn(() => new Promise(() => {})),
}))

class Message extends observed({ text: '' }) {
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
      <CommonErrorWidget key={place} content={message}>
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

test('code that did not arrive is tried again in its place, and only after a tap in vain anew', async () => {
  const ask = vi.fn(async () => new Response(null, { status: 502 }))
  vi.stubGlobal('fetch', ask)
  const open = () =>
    render(
      <CommonErrorWidget onRetry={() => {}}>
        <Page />
      </CommonErrorWidget>,
      { onCaughtError: () => {} },
    )
  const ways = [
    (page: HTMLElement) => page.querySelector('button')!.click(),
    () => eventBus.fire(new NetworkStatusEvent(['wifi'])),
  ]
  for (const tryAgain of ways) {
    isLost = true
    const { container } = open()
    expect(container.textContent).not.toBe('Here')
    isLost = false
    await act(async () => tryAgain(container))
    expect(container.textContent).toBe('Here')
  }
  expect(ask).not.toHaveBeenCalled()

  isLost = true
  const { container } = open()
  const tap = () => act(async () => container.querySelector('button')!.click())
  await tap()
  expect(fetchNewVersion).not.toHaveBeenCalled()
  ask.mockResolvedValue(new Response())
  await tap()
  expect(fetchNewVersion).toHaveBeenCalledOnce()
})
