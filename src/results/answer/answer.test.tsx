// @vitest-environment jsdom
import { act, cleanup, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { SearchChatItemWidget } from '../SearchChatItemWidget'

beforeAll(() => S.load('en'))
afterEach(cleanup)

const jsonBlock = (value: unknown) => `before\n\n\`\`\`json\n${JSON.stringify(value)}\n\`\`\``
const renderToText = (text: string, layoutType: number) => {
  const { container, unmount } = render(
    <SearchChatItemWidget text={text} fontSize={16} layoutType={layoutType} />,
  )
  const shown = container.textContent!.replaceAll('\u00a0', '').replace(/^before/, '')
  unmount()
  return shown
}

const createResult = (url: string) => ({ url, title: url.length })
const createSearchCall = (results: unknown, name = 'tavily_search') => ({
  tool_name: name,
  tool_input: { query: 'q' },
  tool_result: typeof results === 'string' ? results : JSON.stringify(results),
})
const fiveResults = ['https://a.b', 'https://a.bc', 'no', 'https://', 'https://x/y'].map(createResult)

test.each([
  [createSearchCall(fiveResults), 'Searching for "q"1112+ 5 sources'],
  [createSearchCall(fiveResults.slice(1, 4)), 'Searching for "q"12'],
  [createSearchCall(''), 'Searching for "q"'],
  [createSearchCall(fiveResults, 'other'), ''],
  [createSearchCall([{ url: 5 }]), ''],
  [{ slides: [] }, ''],
])('of the call %j a step shows "%s"', (call, shown) => {
  expect(renderToText(jsonBlock(call), 2)).toBe(shown)
})

const createChapter = (index: number) => ({ index, title: `t${index}`, sections: ['s'] })

test.each([
  [
    { slides: [{ index: 1, subtitle: 'sub', presenter: 'Z' }, createChapter(2), createChapter(3)] },
    'View3 PagesP1 CoversubPresent: ZP2 Chapter 1t2Content 1sP3 Chapter 2t3Content 1s',
  ],
  [{ slides: [createChapter(2), 5] }, 'View2 PagesP2 Chapter 0t2Content 1sP Chapter 1'],
  [{ slides: 'none' }, ''],
  [{}, ''],
])('the outline %j', (outline, shown) => {
  expect(renderToText(jsonBlock(outline), 1)).toBe(shown)
  expect(renderToText(jsonBlock(outline), 0)).toBe('')
})

test.each([
  ['```json\n{"slides": [', ''],
  ['~~~md\n```json\n{}\n```\n~~~', ''],
  ['```ts\nlet a\nlet b\n```', 'tsCopylet a\nlet b\n'],
])('of the code %j there is to see %j', (code, shown) => {
  expect(renderToText(code, 1)).toBe(shown)
})

test('pictures with nothing between them stand together, and lead nowhere but to the network', () => {
  const [a, b, c] = ['a', 'b', 'c'].map((name) => `![${name}](https://x.test/${name}.png)`)
  const text = `words ${a}\n${b}\n![d](/d.png) ![e](data:x) then ${c}`
  const { container } = render(<SearchChatItemWidget text={text} fontSize={16} />)
  expect(screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'))).toEqual(['a', 'b'])
  expect(container.querySelectorAll('figure')).toHaveLength(1)
  expect(container.textContent).toBe('wordsthen')
})

test('pictures of a list and those that are links are pictures all the same, and lead where they did', () => {
  const picture = (name: string) => `![${name}](https://x.test/${name}.png)`
  const text = `- words ${picture('a')}\n- more\n\n[${picture('b')}](https://y.test)`
  const { container } = render(<SearchChatItemWidget text={text} fontSize={16} />)
  expect(container.querySelectorAll('figure')).toHaveLength(2)
  expect(container.textContent).toBe('wordsmoreb')
  expect(container.querySelector('a')).toMatchObject({ textContent: 'b', href: 'https://y.test/' })
})

test('a picture out of reach leaves no gap, and comes when the back end is reached again', async () => {
  // Some network on the way sends a page in its place, and the phone remembers that.
  let known = 'blob:page'
  const load = vi.spyOn(fileCache, 'url').mockImplementation(async () => known)
  load.mockRejectedValueOnce(new Error('offline'))
  vi.spyOn(fileCache, 'invalidate').mockImplementation(async () => {
    known = 'blob:a'
  })
  vi.stubGlobal(
    'Image',
    class {
      src = ''
      decode = async () => {
        if (this.src === 'blob:page') throw new Error('no picture')
      }
    },
  )
  const { container } = render(<SearchChatItemWidget text="![a](https://x.test/a.png)" fontSize={16} />)
  const figures = () => container.querySelectorAll('figure').length
  await waitFor(() => expect(figures()).toBe(0))
  // It begins to listen a moment after it has gone.
  await waitFor(async () => {
    await act(async () => eventBus.fire(new GroupNotificationInitEvent()))
    expect(figures()).toBe(1)
  })
})

test('a picture that takes its time leaves no gap meanwhile, and comes all the same', async () => {
  vi.useFakeTimers()
  vi.stubGlobal(
    'Image',
    class {
      decode = async () => {}
    },
  )
  vi.spyOn(fileCache, 'url').mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 7000))
    return 'blob:a'
  })
  const { container } = render(<SearchChatItemWidget text="![a](https://x.test/a.png)" fontSize={16} />)
  const figuresAfter = async (wait: number) => {
    await act(() => vi.advanceTimersByTimeAsync(wait))
    return container.querySelectorAll('figure').length
  }
  expect([await figuresAfter(4000), await figuresAfter(2000), await figuresAfter(2000)]).toEqual([1, 0, 1])
  vi.useRealTimers()
})

test('a long text is there from its beginning on, and in the end whole', async () => {
  vi.stubGlobal('requestIdleCallback', (grow: () => void) => setTimeout(grow))
  vi.stubGlobal('cancelIdleCallback', clearTimeout)
  const lines = Array.from({ length: 2000 }, (_, line) => `Line ${line}`)
  const { container } = render(<SearchChatItemWidget text={lines.join('\n\n')} fontSize={16} />)
  expect(container.textContent).toMatch(/^Line 0Line 1/)
  expect(container.querySelectorAll('p').length).toBeLessThan(1000)
  await waitFor(() => expect(container.querySelectorAll('p')).toHaveLength(lines.length), { timeout: 20_000 })
  expect(container.textContent).toBe(lines.join(''))
})
