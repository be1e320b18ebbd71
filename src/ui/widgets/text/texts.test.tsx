// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { Markdown } from '../../markdown/Markdown'
import { AutoLinkedText } from './AutoLinkedText'
import { isolateMentions } from './isolateMentions'

const linksIn = (element: HTMLElement) => [...element.querySelectorAll('a')].map(({ href }) => href)

test.each([
  ['see https://a.test/b?c=d, then', ['https://a.test/b?c=d']],
  ['(www.a.test) 和 https://b.test。', ['https://www.a.test/', 'https://b.test/']],
  [
    '(https://a.test/Lisbon_(city)), https://b.test/Order_(U.S.)!',
    ['https://a.test/Lisbon_(city)', 'https://b.test/Order_(U.S.)'],
  ],
  ['javascript:alert(1) https:// ftp://a.test', []],
])('links in "%s" → %j', (text, links) => {
  const { container } = render(<AutoLinkedText text={text}>{(plainText) => plainText}</AutoLinkedText>)
  expect(linksIn(container)).toEqual(links)
  // Linking must neither drop nor reorder a character, brackets and punctuation included.
  expect(container.textContent).toBe(text)
})

test('Markdown shows links with unsafe protocols and HTML as plain text', () => {
  const text =
    '[a](javascript:alert(1)) [b](data:text/html,x) [c](mailto:c@a.test) [d](https://d.test) <img src=x onerror=y>'
  const { container } = render(<Markdown text={text} />)
  // `a` and `b` keep their labels but get no anchor, because their protocols aren't allowed.
  expect(linksIn(container)).toEqual(['mailto:c@a.test', 'https://d.test/'])
  expect(container.textContent).toBe('a b c d <img src=x onerror=y>')
  expect(container.querySelector('img')).toBeNull()
})

test('isolates mentions from the text direction, but not email addresses', () => {
  const { container } = render(<p dir="auto">{isolateMentions('@Zorvi اكتب إلى ana@a.test و @Ben')}</p>)
  expect([...container.querySelectorAll('bdi')].map((name) => name.textContent)).toEqual(['@Zorvi', '@Ben'])
  // Thousands of elements would block the list of chats for seconds.
  expect(render(isolateMentions('@a '.repeat(60_000))).container.childElementCount).toBeLessThan(200)
})
