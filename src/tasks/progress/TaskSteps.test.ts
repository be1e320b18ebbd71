import { expect, test } from 'vitest'
import type { HistoryMessage } from '../../model/answer/HistoryMessage'
import type { TaskExpandableItem } from '../../model/answer/TaskExpandableItem'
import { stepsFromHistory } from './stepsFromHistory'
import { TaskSteps } from './TaskSteps'

type TestEvent = [event: string, data: unknown]

const stepTexts = (items: readonly TaskExpandableItem[]) =>
  items.map(({ title, tasks }) =>
    [title, ...tasks.map((task) => `${task.type} ${task.agentName}: ${task.content}`)].join(' | '),
  )

function stepsOf(...told: TestEvent[]): TaskSteps {
  const steps = new TaskSteps()
  for (const [event, data] of told) {
    steps.handleEvent({ id: undefined, event, data: typeof data === 'string' ? data : JSON.stringify(data) })
  }
  return steps
}

const researcher: TestEvent = ['start_of_agent', { agent_name: 'researcher' }]
const planner: TestEvent = ['start_of_agent', { agent_name: 'planner' }]
const messageEvent = (content: string): TestEvent => ['message', { delta: { content } }]
const foldEvent = (title: string, data: string, type = ''): TestEvent => [
  'message_fold',
  { title, data, type },
]

const cases: [what: string, told: TestEvent[], steps: string[]][] = [
  ['a helper has one step', [researcher, researcher], ['Researching']],
  ['text before any step is lost', [messageEvent('a'), researcher], ['Researching']],
  [
    'text goes to the step of who writes',
    [planner, researcher, planner, messageEvent('a'), messageEvent('b')],
    ['Planning | message planner: ab', 'Researching'],
  ],
  [
    'or to the last one',
    [planner, researcher, ['start_of_agent', { agent_name: 'coordinator' }], messageEvent('a')],
    ['Planning', 'Researching | message coordinator: a'],
  ],
  [
    'an empty delta leaves the text to the event',
    [planner, ['message', { delta: {}, content: 'a' }]],
    ['Planning | message planner: a'],
  ],
  [
    'what the assistant says to itself stays hidden',
    [researcher, ['handoff', { message: 'handoff_to_ai_sheet()' }], messageEvent('a'), foldEvent('b', 'c')],
    ['Researching'],
  ],
  [
    'what it says under a known name does not',
    [['handoff', { message: 'handoff_to_ai_video()' }], researcher, ['handoff', {}], messageEvent('a')],
    ['Researching | message researcher: a'],
  ],
  [
    'one step for all searches',
    [
      ['rainbow_fonts', { text: 'Searching maps', status: 'start' }],
      ['rainbow_fonts', { text: 'Searching news', status: 'start' }],
      ['rainbow_fonts', { text: 'Thinking', status: 'going on' }],
    ],
    ['Searching maps'],
  ],
  [
    'tools',
    [
      ['tool_tag', { message: 'Look' }],
      ['tool_tag', { message: 'Done', type: 'fold_end' }],
    ],
    ['Look'],
  ],
  [
    'folded texts of one title come together',
    [
      foldEvent('Plan', '{', 'plan_schedule'),
      foldEvent('Plan', '}', 'plan_schedule'),
      foldEvent('Empty', ''),
      foldEvent('', 'a'),
    ],
    ['Plan | plan_schedule planner: {}', 'Empty'],
  ],
  [
    'a folded text without a kind continues the last piece, unless that is a list of sources',
    [
      foldEvent('Plan', '{', 'plan_schedule'),
      ['message_fold', { title: 'Plan', data: '}' }],
      ['search_urls', []],
      ['message_fold', { title: 'Plan', data: 'a', type: null }],
    ],
    ['Plan | plan_schedule planner: {} | search_urls : [] | message : a'],
  ],
  [
    'a text after a list of sources leaves the list whole',
    [['search_urls', []], researcher, ['search_urls', [{ url: 'a' }]], messageEvent('b')],
    ['Researching | search_urls : [{"url":"a"}] | message researcher: b'],
  ],
  [
    'every error has its own step',
    [
      ['error', {}],
      ['error', { message: 'No' }],
    ],
    ['⚠️ Error | error : Error', '⚠️ Error | error : No'],
  ],
  [
    'what is unreadable or unknown changes nothing',
    [researcher, ['message', 'not JSON'], ['user_message', {}]],
    ['Researching'],
  ],
]

test.each(cases)('%s', (_, told, steps) => {
  expect(stepTexts(stepsOf(...told).items)).toEqual(steps)
})

/** Everything else that an event may say can be missing, or null. */
const minimalEvents: [event: string, data: unknown, step: string][] = [
  ['start_of_agent', {}, 'Planning'],
  ['end_of_agent', '', 'Planning'],
  ['handoff', { message: null }, 'Planning'],
  ['rainbow_fonts', { text: 'Look' }, 'Planning'],
  ['message', { content: 'a' }, 'Planning | message planner: a'],
  ['message', { delta: null, content: 'a' }, 'Planning | message planner: a'],
  ['message_fold', { title: 'Plan' }, 'Plan'],
  ['message_fold', { title: 'Plan', data: 'a' }, 'Plan | message planner: a'],
  ['tool_tag', { message: 'Look' }, 'Look'],
  ['search_urls', [{ url: 'a' }], 'Planning | search_urls : [{"url":"a"}]'],
  ['error', '', '⚠️ Error | error : Error'],
  ['final_session_state', 'null', 'Planning'],
]

test.each(minimalEvents)('understands the least form of %s: %j', (event, data, step) => {
  expect(stepTexts(stepsOf(planner, [event, data]).items).at(-1)).toBe(step)
})

test('says what it is doing until it is done', () => {
  const doing: TestEvent = ['rainbow_fonts', { text: 'Thinking' }]
  expect(stepsOf(doing, ['rainbow_fonts', {}]).rainbowText).toBe('Thinking')
  expect(stepsOf(doing, ['final_session_state', '']).rainbowText).toBe('')
})

test('a finished task shows its stored steps, the oldest first', () => {
  const stored = (type: string, json: unknown, sender = 'llm') =>
    ({ id: '', idx: 0, type, sender, message: JSON.stringify(json) }) satisfies HistoryMessage
  const done = (type: string, text: string) => ({ type, payload: { text } })
  const steps = stepsFromHistory([
    stored('message', {
      workflow: {
        steps: [
          { tasks: [done('thinking', 'a'), done('research', ''), done('Report', 'x'), 5] },
          { tasks: [done('report', 'b'), { type: 'research' }] },
        ],
      },
    }),
    stored('message', { workflow: { steps: [] } }, 'user'),
    stored('search_urls', { no: 'list' }),
    stored('search_urls', [{ url: 'https://www.a.test/b' }, { name: 'B', title: null }]),
    stored('message_fold', { title: 'Plan', data: '{}', type: 'plan_schedule' }),
    stored('tag', {}),
    stored('tag', { message: 'Look' }),
    stored('search_urls', [{ name: 'too early' }]),
  ])
  expect(stepTexts(steps)).toEqual([
    'Look',
    'Plan | plan_schedule planner: {}',
    'Generating plan schedule | message planner: a',
    'Writing research report | message reporter: b',
  ])
  expect(steps.map(({ isExpanded }) => isExpanded)).toEqual([true, true, false, false])
  expect(steps[1]!.sources.map(({ name }) => name)).toEqual(['a.test', 'B'])
})
