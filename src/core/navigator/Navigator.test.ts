import { expect, test } from 'vitest'
import { type BrowserHistory, HistoryDepth } from './HistoryDepth'
import { Navigator, type Route } from './Navigator'

const page = (name: string): Route => ({ name, kind: 'page', render: () => null })

/**
 * A history like the browser's: entries ahead stay until a push, `go` answers in a later task, and the user's back passes
 * over what was added since it without a touch.
 */
function fakeHistory(present = 0) {
  let at = present
  let isTouched = true
  // After a reload: what was there may have been added without a touch.
  let isPassedOver = present > 0
  let hasLeft = false
  let moved = (_wasShown?: boolean) => {}
  let touched = () => {}
  let caught: (() => void) | undefined
  const move = (steps: number, wasShown = false) => {
    hasLeft ||= at + steps < 0 || (isPassedOver && steps < 0)
    at = Math.max(0, at + steps)
    isTouched = false
    moved(wasShown)
  }
  const history: BrowserHistory = {
    depth: () => at,
    push: (depth) => {
      at = depth
      isPassedOver = !isTouched
    },
    go: (steps) =>
      setTimeout(() => {
        at += steps
        moved()
      }),
    onPopState: (listener) => {
      moved = listener
    },
    onUserClick: (listener) => {
      touched = listener
    },
    interceptBack: (listener) => {
      caught = listener
      return () => {
        caught = undefined
      }
    },
  }
  const touch = () => {
    isTouched = true
    isPassedOver = false
    touched()
  }
  /** As a phone has it, or a browser that has no way to catch it. */
  const back = (canCatch = true) => {
    const listener = canCatch && caught
    if (!listener) return move(-1)
    caught = undefined
    listener()
  }
  return { history, move, touch, back, depth: () => at, hasLeft: () => hasLeft }
}

/** In turn with what `go` answers, however long the machine pauses in between. */
async function settled(): Promise<void> {
  for (let turn = 0; turn < 10; turn++) await new Promise((resolve) => setTimeout(resolve))
}

function start(present = 0) {
  const browser = fakeHistory(present)
  const navigator = new Navigator(new HistoryDepth(browser.history))
  return { ...browser, navigator, names: () => navigator.stack.map((route) => route.name).join(' ') }
}

test('back closes the top route with no result, pop closes it with one', async () => {
  const { navigator, names, move, depth } = start()
  navigator.push(page('/'))
  const answerA = navigator.push<string>(page('/A'))
  const answerB = navigator.push<string>(page('/B'))
  expect(depth()).toBe(2)

  move(-1)
  expect(names()).toBe('/ /A')
  expect(await answerB).toBeUndefined()

  navigator.pop('yes')
  expect(await answerA).toBe('yes')
  await settled()
  expect([names(), depth()]).toEqual(['/', 0])
})

test('history follows quick changes, a whole new stack and a reload in the depth', async () => {
  const { navigator, names, depth } = start(4)
  navigator.push(page('/'))
  navigator.push(page('/A'))
  navigator.push(page('/B'))
  navigator.pop()
  navigator.push(page('/C'))
  await settled()
  expect([names(), depth()]).toEqual(['/ /A /C', 2])

  navigator.replaceAll(page('/auth-login'))
  await settled()
  expect([names(), depth()]).toEqual(['/auth-login', 0])
})

test('what is opened at once after a reload takes up the entry that it had', async () => {
  const { navigator, names, back, depth, hasLeft } = start(3)
  expect(navigator.wasInterrupted).toBe(true)
  navigator.replaceAll(page('/'))
  navigator.push(page('/A'))
  await settled()
  expect([names(), depth()]).toEqual(['/ /A', 1])
  back()
  expect([names(), hasLeft()]).toEqual(['/', false])

  const other = start(1)
  other.navigator.replaceAll(page('/'))
  await settled()
  expect(other.depth()).toBe(0)
})

test('back leaves a dialog that may not be dismissed', async () => {
  const { navigator, names, move, depth } = start()
  navigator.push(page('/'))
  navigator.push({ ...page('/wait'), kind: 'dialog', isDismissible: false })
  move(-1)
  await settled()
  expect([names(), depth()]).toEqual(['/ /wait', 1])
})

test('back closes a panel of the top page before the page, which takes an open one with it', async () => {
  const { navigator, names, move, depth } = start()
  navigator.push(page('/'))
  navigator.push(page('/A'))
  const closed: string[] = []
  navigator.pushBackHandler(() => closed.push('first'))
  navigator.pushBackHandler(() => closed.push('second'))
  expect(depth()).toBe(3)
  move(-1)
  await settled()
  expect([names(), depth(), closed]).toEqual(['/ /A', 2, ['second']])
  move(-1)
  await settled()
  expect([names(), depth(), closed]).toEqual(['/ /A', 1, ['second', 'first']])

  const close = navigator.pushBackHandler(() => closed.push('never'))
  close()
  await settled()
  expect(depth()).toBe(1)

  navigator.pushBackHandler(() => closed.push('never'))
  navigator.pop()
  await settled()
  expect([names(), depth(), closed]).toEqual(['/', 0, ['second', 'first']])

  navigator.push(page('/B'))
  const { top } = navigator
  navigator.push({ ...page('/sheet'), kind: 'sheet' })
  navigator.pushBackHandler(() => closed.push('beneath'), top)
  for (const expected of ['/ /B', '/ /B', '/']) {
    move(-1)
    await settled()
    expect(names()).toBe(expected)
  }
  expect(closed.at(-1)).toBe('beneath')
})

test('a page leaves before the eyes of the user, unless the browser has shown that already', async () => {
  const { navigator, move } = start()
  for (const name of ['/', '/A', '/B']) navigator.push(page(name))
  const drawn = () => navigator.entries.map(({ name }) => name).join(' ')
  move(-1, true)
  await settled()
  expect(drawn()).toBe('/ /A')
  move(-1)
  await settled()
  expect(drawn()).toBe('/ /A')
  expect(navigator.top?.name).toBe('/')
})

test('a phone goes back from what was opened without a touch, and a touch frees its back', async () => {
  const { navigator, names, touch, back, hasLeft } = start()
  navigator.push(page('/'))
  navigator.push(page('/linked'))
  navigator.push(page('/A'))
  back()
  await settled()
  expect([names(), hasLeft()]).toEqual(['/ /linked', false])
  touch()
  back(false)
  await settled()
  expect([names(), hasLeft()]).toEqual(['/', false])
  back()
  expect(hasLeft()).toBe(true)
})

test('while the app is held, back after back stays in it, and leads there from the first route', async () => {
  const { navigator, names, touch, back, depth, hasLeft } = start()
  const call = { ...page('/call'), isDismissible: false }
  navigator.push(page('/'))
  touch()
  const letLeave = navigator.interceptExit(() => void navigator.push(call))
  navigator.push(page('/A'))
  for (let time = 0; time < 4; time++) {
    back(false)
    await settled()
  }
  expect([names(), hasLeft()]).toEqual(['/ /call', false])
  // Without spare entries only a phone can catch it.
  for (let time = 0; time < 9; time++) {
    back()
    await settled()
  }
  expect([names(), hasLeft()]).toEqual(['/ /call', false])

  touch()
  navigator.pop()
  letLeave()
  await settled()
  expect([names(), depth()]).toEqual(['/', 0])
})

test('observers see each change with the route beneath', () => {
  const { navigator } = start()
  const log: string[] = []
  navigator.observe({
    didPush: (route, below) => log.push(`push ${route.name} over ${below?.name}`),
    didPop: (route, below) => log.push(`pop ${route.name} to ${below?.name}`),
    didRemove: (route, below) => log.push(`remove ${route.name} above ${below?.name}`),
    didReplace: (route, old) => log.push(`replace ${old?.name} by ${route.name}`),
  })
  navigator.push(page('/'))
  navigator.push(page('/A'))
  const a = navigator.top!
  navigator.push(page('/B'))
  navigator.remove(a)
  navigator.pop()
  navigator.pushReplacement(page('/C'))

  expect(log).toEqual([
    'push / over undefined',
    'push /A over /',
    'push /B over /A',
    'remove /A above /',
    'pop /B to /',
    'replace / by /C',
  ])
})
