// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { RenderTask, type StreamMessageTypeEnum } from '../../model/answer/RenderTask'
import { TaskExpandableItem } from '../../model/answer/TaskExpandableItem'
import { parseWebSearchResults } from './parseWebSearchResults'
import { RenderTaskView } from './RenderTaskView'
import { TaskStepView } from './TaskStepView'

// The expected texts below are English, so the strings have to be loaded before anything is
// rendered.
beforeAll(() => S.load('en'))
// jsdom has no `IntersectionObserver`, so a component that constructs one would throw. This class
// never calls back, so nothing is reported as visible.
beforeEach(() => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
})
// `screen` searches the whole document, so views left over from an earlier test could be found by
// the queries of the next one.
afterEach(cleanup)

/**
 * Text content is joined without separators, so three pages read as `p0p1p2`, and pictures add
 * nothing to it. The view stays mounted afterwards, which the last test relies on for its taps.
 */
const renderedText = (type: StreamMessageTypeEnum, content: string, agentName = '') => {
  const { container } = render(<RenderTaskView task={new RenderTask(content, type, agentName)} />)
  return container.textContent
}
/**
 * Titles count up from `p0`, so the expected text shows which pages are visible and in which
 * order.
 */
const urlsJson = (count: number) =>
  JSON.stringify(
    Array.from({ length: count }, (_, index) => ({ title: `p${index}`, url: `https://a.test/${index}` })),
  )
const webSearchText = (count: number) =>
  'Title: t\nContent: c\nURL: https://www.news.example.com/1\n'.repeat(count)
/**
 * The alternative text is empty, so only the heading and the counter can appear in the result.
 */
const imagesMarkdown = (count: number) => '![](https://a.test/b.png) '.repeat(count)
/**
 * Ends in the middle of a key of the second step, like a plan that is still being streamed. Only
 * the first step has a text by then, so only that one may be shown.
 */
const truncatedPlanJson =
  '{"title": "Trip", "steps": [{"title": "Look", "description": "at maps", "note": ""}, {"descr'

/**
 * Each row holds the message type, its content, the expected text and optionally the agent. The
 * counts sit on both sides of a limit: 3 and 4 pages, or 5 and 6 images. The agent matters for a
 * `message` that isn't a plan: unreadable JSON is hidden for the planner, while other JSON without
 * an agent is shown as it is.
 */
const cases: [StreamMessageTypeEnum, string, string, agentName?: string][] = [
  ['search_urls', urlsJson(3), 'p0p1p2'],
  ['search_urls', urlsJson(4), 'p0p1p2+ 1 sources'],
  ['search_urls', '[]', ''],
  ['search_urls', 'no JSON', ''],
  ['search_web', webSearchText(1), 'Readingnews.example.co...'],
  ['search_web', webSearchText(4), `Reading${'news.example.co...'.repeat(3)}+1 sources`],
  ['search_web', 'nothing', 'ReadingWeb Content'],
  ['search_web', ' ', ''],
  ['search_image', imagesMarkdown(5), 'Images'],
  ['search_image', imagesMarkdown(6), 'Images+2'],
  ['search_image', 'none', 'ReadingImages'],
  ['plan_schedule', truncatedPlanJson, 'Trip1、Look at maps'],
  ['plan_schedule', '{"title": "Trip", "steps": ["Look", "Bo', 'Trip1、Look2、Bo'],
  ['plan_schedule', 'no plan', 'no plan'],
  ['message', `\`\`\`json\n${truncatedPlanJson}`, 'Step1：PlanningTripLookat maps', 'planner'],
  ['message', '{"title": null, "steps": null}', 'Step1：Planning'],
  ['message', '{"thought": "so"}', '{"thought": "so"}'],
  ['message', '```json\nnot JSON\n```', '', 'planner'],
  ['message', ' ``` ', ''],
  ['message', 'just **words**', 'just words'],
  ['error', 'No', 'Task InterruptedNo'],
]

test.each(cases)('%s %j is shown as "%s"', (type, content, expected, agentName) => {
  expect(renderedText(type, content, agentName)).toBe(expected)
})

// The text before the first `Title:` forms a block of its own, which still counts because it has a
// URL. Only the absolute URL gets an icon; `a` and `c` have no domain to look up.
test('parses search results without a title or content', () => {
  vi.stubEnv('VITE_FAVICON_SERVICE', 'https://signs.test')
  expect(
    parseWebSearchResults('intro URL: a\nTitle: b\nURL: c\nTitle:  d \nContent: e\nURL: https://f.test/g'),
  ).toEqual([
    { title: 'Untitled', url: 'a', icon: '' },
    { title: 'b', url: 'c', icon: '' },
    { title: 'd', url: 'https://f.test/g', icon: 'https://signs.test/s2/favicons?sz=64&domain=f.test' },
  ])
})

test('collapses a step on tap, unless it has no details', () => {
  const step = new TaskExpandableItem('Look')
  render(<TaskStepView step={step} isInProgress={false} />)
  expect(screen.queryByRole('button')).toBeNull()
  // The same step object is rendered again below, this time with sources.
  cleanup()
  step.sources = Array.from({ length: 6 }, () => ({ name: 'n', url: '', favicon: '' }))
  const { container } = render(<TaskStepView step={step} isInProgress={false} />)
  // Of the six sources, five are shown and the sixth is counted.
  expect(container.textContent).toBe('Looknnnnn··· +1')
  fireEvent.click(screen.getByRole('button'))
  // The step itself holds the expanded state, so the test reads it from there and not from the
  // view.
  expect(step.isExpanded).toBe(false)
})

test('opens a sheet with all sources of a search, and one with all images', () => {
  renderedText('search_web', webSearchText(4))
  fireEvent.click(screen.getByText('+1 sources'))
  // Just the search view is rendered here, so the opened sheet is checked through the navigator
  // and not in the document.
  expect(navigator.top).toMatchObject({ name: '/SourcesDialog', kind: 'sheet' })
  renderedText('search_image', imagesMarkdown(6))
  fireEvent.click(screen.getByText('+2'))
  expect(navigator.top).toMatchObject({ name: '/ImageGallery', kind: 'sheet' })
})
