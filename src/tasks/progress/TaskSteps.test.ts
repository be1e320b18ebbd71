/*
 * Checks how streamed events and stored history messages turn into steps. The event tests replay a
 * short sequence into a fresh `TaskSteps` and mostly flatten the result to plain strings, so that
 * steps can be compared with a table of expected texts. The history test hands messages to
 * `stepsFromHistory` instead and compares its result in the same format.
 */
import { expect, test } from 'vitest'
import type { HistoryMessage } from '../../model/answer/HistoryMessage'
import type { TaskExpandableItem } from '../../model/answer/TaskExpandableItem'
import { stepsFromHistory } from './stepsFromHistory'
import { TaskSteps } from './TaskSteps'

type TestEvent = [event: string, data: unknown]

/**
 * Writes each item of a step as `type agent: content` after the title. An item without an agent
 * leaves a gap, as in `search_urls : []`. Sources and `isExpanded` are left out and need their own
 * assertions.
 */
const stepTexts = (items: readonly TaskExpandableItem[]) =>
  items.map(({ title, tasks }) =>
    [title, ...tasks.map((task) => `${task.type} ${task.agentName}: ${task.content}`)].join(' | '),
  )

function stepsOf(...events: TestEvent[]): TaskSteps {
  const steps = new TaskSteps()
  for (const [event, data] of events) {
    // Strings pass through unchanged, so a case can send text that isn't JSON, or an empty string,
    // which `handleEvent` parses as `{}`. Other data is serialized, because `handleEvent` takes
    // JSON text.
    steps.handleEvent({ id: undefined, event, data: typeof data === 'string' ? data : JSON.stringify(data) })
  }
  return steps
}

/**
 * Makes this the current agent and adds its step. Repeating it later only switches back to the
 * agent, since a step with that title exists.
 */
const researcher: TestEvent = ['start_of_agent', { agent_name: 'researcher' }]
const planner: TestEvent = ['start_of_agent', { agent_name: 'planner' }]
const messageEvent = (content: string): TestEvent => ['message', { delta: { content } }]
/**
 * The default empty `type` counts as no type, so the text continues the last item of the step,
 * unless that is a list of sources.
 */
const foldEvent = (title: string, data: string, type = ''): TestEvent => [
  'message_fold',
  { title, data, type },
]

/**
 * Each row gets its own `TaskSteps`, so no agent or handoff carries over. With planner,
 * researcher, planner, the third event adds no step but redirects the text: `a` and `b` land in
 * `Planning` and merge into one item, `ab`. Among the folded texts, `Empty` gets a step without
 * items because empty content is dropped.
 */
const cases: [title: string, events: TestEvent[], steps: string[]][] = [
  ['adds one step per agent', [researcher, researcher], ['Researching']],
  ['ignores text before the first step', [messageEvent('a'), researcher], ['Researching']],
  [
    'adds text to the step of its agent',
    [planner, researcher, planner, messageEvent('a'), messageEvent('b')],
    ['Planning | message planner: ab', 'Researching'],
  ],
  [
    'adds text to the last step if its agent has none',
    [planner, researcher, ['start_of_agent', { agent_name: 'coordinator' }], messageEvent('a')],
    ['Planning', 'Researching | message coordinator: a'],
  ],
  [
    'uses the text of the event if the delta is empty',
    [planner, ['message', { delta: {}, content: 'a' }]],
    ['Planning | message planner: a'],
  ],
  [
    'hides text after an internal handoff',
    [researcher, ['handoff', { message: 'handoff_to_ai_sheet()' }], messageEvent('a'), foldEvent('b', 'c')],
    ['Researching'],
  ],
  [
    'shows text after a handoff to a known agent',
    [['handoff', { message: 'handoff_to_ai_video()' }], researcher, ['handoff', {}], messageEvent('a')],
    ['Researching | message researcher: a'],
  ],
  [
    'adds one step for all searches',
    [
      ['rainbow_fonts', { text: 'Searching maps', status: 'start' }],
      ['rainbow_fonts', { text: 'Searching news', status: 'start' }],
      ['rainbow_fonts', { text: 'Thinking', status: 'going on' }],
    ],
    ['Searching maps'],
  ],
  [
    'adds a step when a tool starts, but not when it ends',
    [
      ['tool_tag', { message: 'Look' }],
      ['tool_tag', { message: 'Done', type: 'fold_end' }],
    ],
    ['Look'],
  ],
  [
    'joins folded texts with the same title',
    [
      foldEvent('Plan', '{', 'plan_schedule'),
      foldEvent('Plan', '}', 'plan_schedule'),
      foldEvent('Empty', ''),
      foldEvent('', 'a'),
    ],
    ['Plan | plan_schedule planner: {}', 'Empty'],
  ],
  [
    'appends a folded text without a type to the last item, unless that is a list of sources',
    [
      foldEvent('Plan', '{', 'plan_schedule'),
      ['message_fold', { title: 'Plan', data: '}' }],
      ['search_urls', []],
      ['message_fold', { title: 'Plan', data: 'a', type: null }],
    ],
    ['Plan | plan_schedule planner: {} | search_urls : [] | message : a'],
  ],
  [
    'does not append text to a list of sources',
    [['search_urls', []], researcher, ['search_urls', [{ url: 'a' }]], messageEvent('b')],
    ['Researching | search_urls : [{"url":"a"}] | message researcher: b'],
  ],
  [
    'adds a step for each error',
    [
      ['error', {}],
      ['error', { message: 'No' }],
    ],
    ['⚠️ Error | error : Error', '⚠️ Error | error : No'],
  ],
  [
    'ignores invalid and unknown events',
    [researcher, ['message', 'not JSON'], ['user_message', {}]],
    ['Researching'],
  ],
]

test.each(cases)('%s', (_, events, steps) => {
  expect(stepTexts(stepsOf(...events).items)).toEqual(steps)
})

/** All other fields of an event may be missing or null. */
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

test.each(minimalEvents)('accepts a minimal %s event: %j → $2', (event, data, step) => {
  // Starting with the planner gives events that add no step a known last one: `end_of_agent`
  // leaves `Planning` there, while `tool_tag` puts `Look` after it.
  expect(stepTexts(stepsOf(planner, [event, data]).items).at(-1)).toBe(step)
})

test('shows the current activity until the task is done', () => {
  const activityEvent: TestEvent = ['rainbow_fonts', { text: 'Thinking' }]
  // An event without text keeps the earlier activity, so `Thinking` survives the second event.
  expect(stepsOf(activityEvent, ['rainbow_fonts', {}]).rainbowText).toBe('Thinking')
  expect(stepsOf(activityEvent, ['final_session_state', '']).rainbowText).toBe('')
})

test('creates the steps of a finished task from its history, oldest first', () => {
  const createMessage = (type: string, json: unknown, sender = 'llm') =>
    ({ id: '', idx: 0, type, sender, message: JSON.stringify(json) }) satisfies HistoryMessage
  const createTask = (type: string, text: string) => ({ type, payload: { text } })
  // The messages are listed newest first: `Look` is near the end here but first in the result.
  // Tasks inside a workflow keep their order, so `a` comes before `b`. Entries such as an empty
  // text, the number 5 or a message from the user must add no step.
  const steps = stepsFromHistory([
    createMessage('message', {
      workflow: {
        steps: [
          { tasks: [createTask('thinking', 'a'), createTask('research', ''), createTask('Report', 'x'), 5] },
          { tasks: [createTask('report', 'b'), { type: 'research' }] },
        ],
      },
    }),
    createMessage('message', { workflow: { steps: [] } }, 'user'),
    createMessage('search_urls', { no: 'list' }),
    createMessage('search_urls', [{ url: 'https://www.a.test/b' }, { name: 'B', title: null }]),
    createMessage('message_fold', { title: 'Plan', data: '{}', type: 'plan_schedule' }),
    createMessage('tag', {}),
    createMessage('tag', { message: 'Look' }),
    createMessage('search_urls', [{ name: 'too early' }]),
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
