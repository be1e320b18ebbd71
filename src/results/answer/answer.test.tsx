// @vitest-environment jsdom
import { act, cleanup, render, screen, waitFor } from '@testing-library/react'
import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { jsonBlockLayout } from '../jsonBlockLayout'
import { SearchChatItemWidget } from '../SearchChatItemWidget'

beforeAll(() => S.load('en'))
// Queries on `screen` search the whole document, so what an earlier test rendered would be
// counted, too.
afterEach(cleanup)

/**
 * The paragraph in front shows that the text around a block is rendered even if the block is
 * hidden.
 */
const jsonBlock = (value: unknown) => `before\n\n\`\`\`json\n${JSON.stringify(value)}\n\`\`\``
/**
 * Removes the non-breaking spaces and the leading paragraph, so the expected texts hold only what
 * the block shows. It unmounts at once because some tests call it twice.
 */
const renderToText = (text: string, layoutType: number) => {
  const { container, unmount } = render(
    <SearchChatItemWidget text={text} fontSize={16} layoutType={layoutType} />,
  )
  const visibleText = container.textContent!.replaceAll('\u00a0', '').replace(/^before/, '')
  unmount()
  return visibleText
}

/** The title is the length of the URL, because numbers are accepted, too. */
const createResult = (url: string) => ({ url, title: url.length })
/**
 * The result is JSON text inside the JSON of the call, so lists are encoded here. A string is
 * passed on as it is, which allows an empty result.
 */
const createSearchCall = (results: unknown, name = 'tavily_search') => ({
  tool_name: name,
  tool_input: { query: 'q' },
  tool_result: typeof results === 'string' ? results : JSON.stringify(results),
})
/**
 * The titles are 11, 12, 2, 8 and 11. The third and fourth URLs have no host.
 */
const fiveResults = ['https://a.b', 'https://a.bc', 'no', 'https://', 'https://x/y'].map(createResult)

// In the first case the chips 11 and 12 appear, the third place stays empty, and the button counts
// all five. The second case has exactly three sources, so there is no button, and only the one
// titled 12 has a host.
test.each([
  [createSearchCall(fiveResults), 'Searching for "q"1112+ 5 sources'],
  [createSearchCall(fiveResults.slice(1, 4)), 'Searching for "q"12'],
  [createSearchCall(''), 'Searching for "q"'],
  [createSearchCall(fiveResults, 'other'), ''],
  [createSearchCall([{ url: 5 }]), ''],
  [{ slides: [] }, ''],
])('shows the tool call %j as "%s"', (call, expected) => {
  expect(renderToText(jsonBlock(call), jsonBlockLayout.toolCall)).toBe(expected)
})

const createChapter = (index: number) => ({ index, title: `t${index}`, sections: ['s'] })

// In the second case the first slide has index 2, so it's chapter 0 instead of a cover. The 5
// isn't a slide, but it keeps its place as an empty chapter 1 and counts as a page.
test.each([
  [
    { slides: [{ index: 1, subtitle: 'sub', presenter: 'Z' }, createChapter(2), createChapter(3)] },
    'View3 PagesP1 CoversubPresent: ZP2 Chapter 1t2Content 1sP3 Chapter 2t3Content 1s',
  ],
  [{ slides: [createChapter(2), 5] }, 'View2 PagesP2 Chapter 0t2Content 1sP Chapter 1'],
  [{ slides: 'none' }, ''],
  [{}, ''],
])('shows the outline %j as "%s", unless JSON is hidden', (outline, expected) => {
  expect(renderToText(jsonBlock(outline), jsonBlockLayout.slideOutline)).toBe(expected)
  expect(renderToText(jsonBlock(outline), jsonBlockLayout.hidden)).toBe('')
})

// The first block is cut off in the middle, as during streaming. The second has another language
// but contains a JSON block, so it's hidden as well. The third shows its language and the copy
// button before the code.
test.each([
  ['```json\n{"slides": [', ''],
  ['~~~md\n```json\n{}\n```\n~~~', ''],
  ['```ts\nlet a\nlet b\n```', 'tsCopylet a\nlet b\n'],
])('shows the code %j as %j', (code, expected) => {
  expect(renderToText(code, jsonBlockLayout.slideOutline)).toBe(expected)
})

test('groups consecutive images, and leaves out those without an HTTP URL', () => {
  const [a, b, c] = ['a', 'b', 'c'].map((name) => `![${name}](https://x.test/${name}.png)`)
  // The line break between the images doesn't split the group. Of its four images, only a and b
  // have an HTTP URL and become thumbnails. The image c stands alone after a word, so it gets the
  // only figure, which is no button while it's loading.
  const text = `words ${a}\n${b}\n![d](/d.png) ![e](data:x) then ${c}`
  const { container } = render(<SearchChatItemWidget text={text} fontSize={16} />)
  expect(screen.getAllByRole('button').map((button) => button.getAttribute('aria-label'))).toEqual(['a', 'b'])
  expect(container.querySelectorAll('figure')).toHaveLength(1)
  expect(container.textContent).toBe('wordsthen')
})

test('moves images out of lists and links, and keeps the links', () => {
  const createImage = (name: string) => `![${name}](https://x.test/${name}.png)`
  const text = `- words ${createImage('a')}\n- more\n\n[${createImage('b')}](https://y.test)`
  const { container } = render(<SearchChatItemWidget text={text} fontSize={16} />)
  expect(container.querySelectorAll('figure')).toHaveLength(2)
  // The b is the link's text: the alternative text stays in the link when its image moves out.
  expect(container.textContent).toBe('wordsmoreb')
  expect(container.querySelector('a')).toMatchObject({ textContent: 'b', href: 'https://y.test/' })
})

test('hides an image that fails to load, and shows it when the connection is back', async () => {
  // A captive portal responds with an HTML page, which ends up in the cache.
  let cachedUrl = 'blob:page'
  const load = vi.spyOn(fileCache, 'url').mockImplementation(async () => cachedUrl)
  // Applies to the first call only. Later calls get `cachedUrl`, which stays 'blob:page' until the
  // cache entry is invalidated.
  load.mockRejectedValueOnce(new Error('offline'))
  vi.spyOn(fileCache, 'invalidate').mockImplementation(async () => {
    cachedUrl = 'blob:a'
  })
  // Stands in for the browser's decoding: the page is rejected, any other source is accepted.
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
  const countFigures = () => container.querySelectorAll('figure').length
  await waitFor(() => expect(countFigures()).toBe(0))
  // The component starts to wait for a connection a moment after it has hidden the image.
  await waitFor(async () => {
    // `waitFor` repeats this callback, so the event is fired again until the component listens.
    await act(async () => eventBus.fire(new GroupNotificationInitEvent()))
    expect(countFigures()).toBe(1)
  })
})

test('hides the placeholder of a slow image until the image has loaded', async () => {
  // Must come before rendering, so that the stall timer of the component runs on the fake clock,
  // too.
  vi.useFakeTimers()
  vi.stubGlobal(
    'Image',
    class {
      decode = async () => {}
    },
  )
  // Reports no progress, so the stall timer isn't restarted and runs out after 5000 ms, before the
  // image arrives at 7000 ms.
  vi.spyOn(fileCache, 'url').mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 7000))
    return 'blob:a'
  })
  const { container } = render(<SearchChatItemWidget text="![a](https://x.test/a.png)" fontSize={16} />)
  const figuresAfter = async (ms: number) => {
    await act(() => vi.advanceTimersByTimeAsync(ms))
    return container.querySelectorAll('figure').length
  }
  // The steps run in order and add up to 4000, 6000 and 8000 ms: the placeholder is there, then
  // it's hidden, then the image has loaded.
  expect([await figuresAfter(4000), await figuresAfter(2000), await figuresAfter(2000)]).toEqual([1, 0, 1])
  vi.useRealTimers()
})

test('renders the beginning of a long text first, and the rest later', async () => {
  // jsdom has no idle callbacks. Both stubs are needed as a pair, because the handle to cancel is
  // a timer's.
  vi.stubGlobal('requestIdleCallback', (callback: () => void) => setTimeout(callback))
  vi.stubGlobal('cancelIdleCallback', clearTimeout)
  const lines = Array.from({ length: 2000 }, (_, line) => `Line ${line}`)
  const { container } = render(<SearchChatItemWidget text={lines.join('\n\n')} fontSize={16} />)
  expect(container.textContent).toMatch(/^Line 0Line 1/)
  expect(container.querySelectorAll('p').length).toBeLessThan(1000)
  // The length grows from 2500 to 18,500 in four steps, and the fifth would pass the end, so it
  // shows everything.
  await waitFor(() => expect(container.querySelectorAll('p')).toHaveLength(lines.length), { timeout: 20_000 })
  expect(container.textContent).toBe(lines.join(''))
})
