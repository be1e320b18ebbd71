// @vitest-environment jsdom
import { act, render } from '@testing-library/react'
import { observer } from 'mobx-react-lite'
import { expect, test } from 'vitest'
import { observed } from '../../core/observed'
import { CommonErrorWidget } from './CommonErrorWidget'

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
