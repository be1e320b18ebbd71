/*
 * Runs a real `Navigator` and `HistorySync` on a simulated browser history, and compares the names
 * on the stack, the history depth and whether the app was left. Calls on the navigator go down
 * through `HistorySync` to `push` and `go`, while `move` and `back` play the user and come up
 * again through the popstate listener or the interceptor. Each `start()` has its own state.
 * Because `go` finishes in a later task, tests await `waitForHistory` before they check a depth
 * that it changes.
 */
import { expect, test } from 'vitest'
import { type BrowserHistory, HistorySync } from './HistorySync'
import { Navigator, type Route } from './Navigator'

const page = (name: string): Route => ({ name, kind: 'page', render: () => null })

/**
 * Simulates a browser history: entries ahead stay until a push, `go` is asynchronous, and back skips entries that were
 * added since the last back without a user gesture.
 */
function fakeHistory(initialDepth = 0) {
  let position = initialDepth
  let hasUserGesture = true
  // After a reload, the entries may have been added without a user gesture.
  let isSkippedByBack = initialDepth > 0
  let hasLeft = false
  let popStateListener = (_wasAnimated?: boolean) => {}
  let clickListener = () => {}
  let backInterceptor: (() => void) | undefined
  const move = (steps: number, wasAnimated = false) => {
    // Stays true once set. Going below entry 0 leaves the app, and so does any step back while the
    // entries count as skipped.
    hasLeft ||= position + steps < 0 || (isSkippedByBack && steps < 0)
    position = Math.max(0, position + steps)
    // Must come before the listener, so that entries pushed in response to this back count as
    // added without a gesture.
    hasUserGesture = false
    popStateListener(wasAnimated)
  }
  const history: BrowserHistory = {
    depth: () => position,
    push: (depth) => {
      position = depth
      isSkippedByBack = !hasUserGesture
    },
    // Unlike `move`, this neither uses up the gesture nor counts as leaving, because the app
    // itself navigates.
    go: (steps) =>
      setTimeout(() => {
        position += steps
        popStateListener()
      }),
    onPopState: (listener) => {
      popStateListener = listener
    },
    onUserClick: (listener) => {
      clickListener = listener
    },
    interceptBack: (listener) => {
      backInterceptor = listener
      return () => {
        backInterceptor = undefined
      }
    },
  }
  const touch = () => {
    hasUserGesture = true
    isSkippedByBack = false
    clickListener()
  }
  /** `canIntercept` is false for browsers without `CloseWatcher`. */
  const back = (canIntercept = true) => {
    const listener = canIntercept && backInterceptor
    if (!listener) return move(-1)
    // Cleared first, because the listener may register a new interceptor, which would otherwise be
    // lost.
    backInterceptor = undefined
    listener()
  }
  return { history, move, touch, back, depth: () => position, hasLeft: () => hasLeft }
}

/** Waits for `history.go`. Counts tasks instead of time, because the machine may be busy. */
async function waitForHistory(): Promise<void> {
  // One turn isn't enough: when `go` is done, `HistorySync` may call it again for changes that had
  // to wait.
  for (let turn = 0; turn < 10; turn++) await new Promise((resolve) => setTimeout(resolve))
}

function start(initialDepth = 0) {
  const browser = fakeHistory(initialDepth)
  const navigator = new Navigator(new HistorySync(browser.history))
  return { ...browser, navigator, names: () => navigator.stack.map((route) => route.name).join(' ') }
}

test('back closes the top route without a result, pop() with one', async () => {
  const { navigator, names, move, depth } = start()
  navigator.push(page('/'))
  const resultA = navigator.push<string>(page('/A'))
  const resultB = navigator.push<string>(page('/B'))
  expect(depth()).toBe(2)

  move(-1)
  expect(names()).toBe('/ /A')
  expect(await resultB).toBeUndefined()

  navigator.pop('yes')
  expect(await resultA).toBe('yes')
  await waitForHistory()
  expect([names(), depth()]).toEqual(['/', 0])
})

test('keeps the history as deep as the stack after quick changes, after a reload and with a new stack', async () => {
  // The first push starts `go(-4)`, and the next four changes only update the wanted depth. When
  // the history arrives at 0, two entries are pushed for `/A` and `/C`.
  const { navigator, names, depth } = start(4)
  navigator.push(page('/'))
  navigator.push(page('/A'))
  navigator.push(page('/B'))
  navigator.pop()
  navigator.push(page('/C'))
  await waitForHistory()
  expect([names(), depth()]).toEqual(['/ /A /C', 2])

  navigator.replaceAll(page('/auth-login'))
  await waitForHistory()
  expect([names(), depth()]).toEqual(['/auth-login', 0])
})

test('a page that is reopened right after a reload reuses its history entry', async () => {
  const { navigator, names, back, depth, hasLeft } = start(3)
  expect(navigator.wasInterrupted).toBe(true)
  navigator.replaceAll(page('/'))
  // Runs before the microtask of `replaceAll`, so the history goes from 3 straight to 1 instead of
  // down to 0 and up again.
  navigator.push(page('/A'))
  await waitForHistory()
  expect([names(), depth()]).toEqual(['/ /A', 1])
  // The remaining entry still counts as skipped, so this back stays in the app only because it's
  // intercepted.
  back()
  expect([names(), hasLeft()]).toEqual(['/', false])

  const other = start(1)
  other.navigator.replaceAll(page('/'))
  await waitForHistory()
  expect(other.depth()).toBe(0)
})

test("back doesn't close a dialog that isn't dismissible", async () => {
  const { navigator, names, move, depth } = start()
  navigator.push(page('/'))
  navigator.push({ ...page('/wait'), kind: 'dialog', isDismissible: false })
  // The browser has already gone down to 0 here, so `HistorySync` has to push the entry again.
  move(-1)
  await waitForHistory()
  expect([names(), depth()]).toEqual(['/ /wait', 1])
})

test('back closes the panels of the top page before the page itself', async () => {
  const { navigator, names, move, depth } = start()
  navigator.push(page('/'))
  navigator.push(page('/A'))
  const closed: string[] = []
  navigator.pushBackHandler(() => closed.push('first'))
  navigator.pushBackHandler(() => closed.push('second'))
  // One entry for `/A` and one for each of its two panels.
  expect(depth()).toBe(3)
  move(-1)
  await waitForHistory()
  expect([names(), depth(), closed]).toEqual(['/ /A', 2, ['second']])
  move(-1)
  await waitForHistory()
  expect([names(), depth(), closed]).toEqual(['/ /A', 1, ['second', 'first']])

  const close = navigator.pushBackHandler(() => closed.push('never'))
  // Only unregisters the handler. It doesn't call it, so nothing is logged.
  close()
  await waitForHistory()
  expect(depth()).toBe(1)

  navigator.pushBackHandler(() => closed.push('never'))
  // Closing a route drops its panels without calling their handlers, so the depth falls from 2 to
  // 0 at once.
  navigator.pop()
  await waitForHistory()
  expect([names(), depth(), closed]).toEqual(['/', 0, ['second', 'first']])

  navigator.push(page('/B'))
  const { top } = navigator
  navigator.push({ ...page('/sheet'), kind: 'sheet' })
  // Registered last, but it belongs to the page below the sheet. The first back closes the sheet,
  // the second this panel and the third `/B`.
  navigator.pushBackHandler(() => closed.push('beneath'), top)
  for (const expected of ['/ /B', '/ /B', '/']) {
    move(-1)
    await waitForHistory()
    expect(names()).toBe(expected)
  }
  expect(closed.at(-1)).toBe('beneath')
})

test('keeps a closed page until its exit animation has ended, unless the browser has already animated it', async () => {
  const { navigator, move } = start()
  for (const name of ['/', '/A', '/B']) navigator.push(page(name))
  const renderedNames = () => navigator.entries.map(({ name }) => name).join(' ')
  move(-1, true)
  await waitForHistory()
  expect(renderedNames()).toBe('/ /A')
  move(-1)
  await waitForHistory()
  // `/A` is closed but still rendered, because nothing here calls `removeClosedEntry`.
  expect(renderedNames()).toBe('/ /A')
  expect(navigator.top?.name).toBe('/')
})

test('back closes pages that were opened without a user gesture, and leaves the app on the first page', async () => {
  const { navigator, names, touch, back, hasLeft } = start()
  navigator.push(page('/'))
  navigator.push(page('/linked'))
  navigator.push(page('/A'))
  // The interceptor closes `/A` while the history stays at 2, and `HistorySync` then goes down to
  // 1 itself.
  back()
  await waitForHistory()
  expect([names(), hasLeft()]).toEqual(['/ /linked', false])
  touch()
  // The tap has ended the interception, so this back moves through the history.
  back(false)
  await waitForHistory()
  expect([names(), hasLeft()]).toEqual(['/', false])
  back()
  expect(hasLeft()).toBe(true)
})

test('with interceptExit(), repeated backs never leave the app, and on the first route they open a call', async () => {
  const { navigator, names, touch, back, depth, hasLeft } = start()
  const call = { ...page('/call'), isDismissible: false }
  navigator.push(page('/'))
  touch()
  const allowExit = navigator.interceptExit(() => void navigator.push(call))
  // After the tap, all four spare entries could be added, so the depth is now 5.
  navigator.push(page('/A'))
  // The first back closes `/A`, the second opens the call, and the other two do nothing but use up
  // entries.
  for (let time = 0; time < 4; time++) {
    back(false)
    await waitForHistory()
  }
  expect([names(), hasLeft()]).toEqual(['/ /call', false])
  // The spare history entries are used up, so only a `CloseWatcher` can still intercept back.
  for (let time = 0; time < 9; time++) {
    back()
    await waitForHistory()
  }
  expect([names(), hasLeft()]).toEqual(['/ /call', false])

  touch()
  navigator.pop()
  // `pop()` has already started a `go(-1)` from 5 to 4, so the spare entries are removed by a
  // second `go(-4)` afterwards.
  allowExit()
  await waitForHistory()
  expect([names(), depth()]).toEqual(['/', 0])
})

test('observers get each change with the route below, or with the replaced route', () => {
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
  // `remove` looks for the entry that the navigator created, not for the route that was passed to
  // `push`.
  const a = navigator.top!
  navigator.push(page('/B'))
  navigator.remove(a)
  navigator.pop()
  // The old route is closed silently, so observers get a single replacement and no pop.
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
