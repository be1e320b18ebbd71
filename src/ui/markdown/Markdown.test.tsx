// @vitest-environment jsdom
import { act, render } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { S } from '../../l10n/S'
import { Markdown } from './Markdown'
import { streamIdleTimeout } from './useIsStreaming'

// The expected HTML contains the English labels "Done" and "Image", so the strings must be there
// before the first render.
beforeAll(() => S.load('en'))

const link = (href: string, text: string) => `<a href="${href}">${text}</a>`

// Many rows set a mark that formats beside a lookalike that must stay text: `0. a` opens a list
// that starts at zero, while `1945. Peace` remains a paragraph, and `*2*3*` is emphasis around
// `2*3`, while a bare `2*3` is left alone. A change that mends one row can therefore break its
// neighbour.
test.each([
  ['0. a\n1. b', '<ol start="0"><li>a</li><li>b</li></ol>'],
  ['1945. Peace', '<p>1945. Peace</p>'],
  [
    '- [x] a\n\n- [ ] b',
    '<ul><li><i role="img" aria-label="Done"></i><p>a</p></li><li><i></i><p>b</p></li></ul>',
  ],
  [
    '*2*3* or 2*3 + a**2 + 4**5, amig*s y tod*s, *cat*s, (a+b)*c or a*(b+c), و*كتاب*',
    '<p><em>2*3</em> or 2*3 + a**2 + 4**5, amig*s y tod*s, <em>cat</em>s, (a+b)*c or a*(b+c), و<em>كتاب</em></p>',
  ],
  ['9 €*. Then 12 €*.', '<p>9 €*. Then 12 €*.</p>'],
  [
    'Now $40~~$50~~. 네~~! Sure~~😊 Yes~~❤️ Bye~~',
    '<p>Now $40<del>$50</del>. 네~~! Sure~~😊 Yes~~❤️ Bye~~</p>',
  ],
  ['*from $**5** in a *New York*-Test', '<p>*from $<strong>5</strong> in a <em>New York</em>-Test</p>'],
  ['[Anna]: yes', '<p>[Anna]: yes</p>'],
  ['- [Anna]: https://a.test', `<ul><li>[Anna]: ${link('https://a.test/', 'https://a.test')}</li></ul>`],
  [
    '**`a`**：用**「b」**和**c：**10，如*“d”*。',
    '<p><strong><code>a</code></strong>：用<strong>「b」</strong>和<strong>c：</strong>10，如<em>“d”</em>。</p>',
  ],
  ['**甲（a）**：**1**2 价~~¥3~~', '<p><strong>甲（a）</strong>：<strong>1</strong>2 价<del>¥3</del></p>'],
  [
    '**Note:**Use **.env**, ו**"הארץ"**, 138****5678, 138****1234, f(*a), g(*b), COUNT(*), (*)',
    '<p><strong>Note:</strong>Use <strong>.env</strong>, ו<strong>"הארץ"</strong>, 138****5678, 138****1234, f(*a), g(*b), COUNT(*), (*)</p>',
  ],
  [
    '合計（税込）**3,300円**です、(평일)**9:00**〜**18:00**, $**1,200** a month, 2*x* + 3*y* = 7, di*download* dulu, *.env*',
    '<p>合計（税込）<strong>3,300円</strong>です、(평일)<strong>9:00</strong>〜<strong>18:00</strong>, $<strong>1,200</strong> a month, 2<em>x</em> + 3<em>y</em> = 7, di<em>download</em> dulu, <em>.env</em></p>',
  ],
  [
    '**Lemon (*Citrus limon*)**, **真（**她, f(**a), g(**b), *Liebe Kolleg*innen*, *„so“*, Price*, tax*, 10~~15 or 20~~30, ^_^ or ^_^',
    '<p><strong>Lemon (<em>Citrus limon</em>)</strong>, <strong>真（</strong>她, f(**a), g(**b), <em>Liebe Kolleg*innen</em>, <em>„so“</em>, Price*, tax*, 10~~15 or 20~~30, ^_^ or ^_^</p>',
  ],
  [
    'In 1937[1] for $35[2][3], says [the bank][1]: yes\n\n[1]: https://a.test\n\n- [2]: https://b.test',
    `<p>In 1937${link('https://a.test/', '[1]')} for $35${link('https://b.test/', '[2]')}[3], says ${link('https://a.test/', 'the bank')}: yes</p>` +
      `<ul><li>${link('https://b.test/', '[2]')}: ${link('https://b.test/', 'https://b.test')}</li></ul>`,
  ],
  ['35[1](https://a.test)', `<p>35${link('https://a.test/', '[1]')}</p>`],
  ['a\n\n<br>\nb<br/>c', '<p>a</p><p><br>b<br>c</p>'],
  ['[**![b](https://b.test)**](https://a.test)', `<p>${link('https://a.test/', '<strong>b</strong>')}</p>`],
  ['![](https://a.test/?b&amp;c)', `<p>${link('https://a.test/?b&amp;c', 'Image')}</p>`],
  [
    '*[a](https://a.test)* https://b.test',
    `<p><em>${link('https://a.test/', 'a')}</em> ${link('https://b.test/', 'https://b.test')}</p>`,
  ],
])('renders %j as %s', (text, expected) => {
  // Without `isJustStarted` the text counts as complete from the first render, so unclosed marks
  // have to stay as they are.
  const { container } = render(<Markdown text={text} />)
  // Removes the wrapping divs and the attributes that don't matter here, so that a row states only
  // structure. Attributes such as href, start and aria-label stay and are compared.
  expect(container.innerHTML.replace(/ (class|dir|rel|draggable)=".*?"|<\/?div.*?>/g, '')).toBe(expected)
})

test('a growing list gets its links as soon as their definitions arrive', () => {
  // `[the map][1]` has no target yet, so the first render can't make a link of it.
  const list = '- See [the map][1]\n- and'
  const { container, rerender } = render(<Markdown text={list} />)
  // A rerender keeps the component's state, and with it the parser that has already read the list.
  // The definition arrives in a later block, so the list must be read again although it came
  // first.
  rerender(<Markdown text={`${list} more\n\n[1]: https://a.test`} />)
  expect(container.querySelector('a')?.textContent).toBe('the map')
})

test('completes partial Markdown only while the text is streaming', async () => {
  // Has to come before the first render, or the idle timer would be a real one and the test would
  // wait for seconds.
  vi.useFakeTimers()
  const { container, rerender } = render(<Markdown text="**Remove" isJustStarted />)
  expect(container.textContent).toBe('Remove')
  const text = '**Remove** *.log there'
  // The new text replaces the pending timer with one of its own, so the full timeout has to pass
  // from here.
  rerender(<Markdown text={text} />)
  // `act` lets React apply the state change that the timer causes before the text is checked.
  await act(() => vi.advanceTimersByTimeAsync(streamIdleTimeout))
  expect(container.textContent).toBe('Remove *.log there')
  // A newly mounted view of the same text counts as complete at once, so no time needs to pass.
  expect(render(<Markdown text={text} />).container.textContent).toBe('Remove *.log there')
  vi.useRealTimers()
})
