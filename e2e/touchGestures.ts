import type { Locator, Page } from '@playwright/test'

type Point = readonly [x: number, y: number]

/** Sends real touch events, from which the browser recognizes gestures like on a phone. */
export async function touchGestures(page: Page) {
  const devTools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) =>
    devTools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(([x, y], id) => ({ x, y, id })),
    })

  /** Moves one or more fingers at the same time, each from its first point to its second. */
  const drag = async (...fingers: (readonly [from: Point, to: Point])[]) => {
    const steps = 8
    const pointsAt = (step: number) =>
      fingers.map(
        ([[x, y], to]): Point => [x + ((to[0] - x) * step) / steps, y + ((to[1] - y) * step) / steps],
      )
    for (let count = 1; count <= fingers.length; count++)
      await touch('touchStart', ...pointsAt(0).slice(0, count))
    for (let step = 1; step <= steps; step++) {
      await touch('touchMove', ...pointsAt(step))
      await page.waitForTimeout(10)
    }
    await touch('touchEnd')
  }
  return {
    touch,
    move: drag,
    /** Holds for this many ms, or until an element appears, which can take a while on a busy machine. */
    async longPress(point: Point, until: number | Locator = 600) {
      await touch('touchStart', point)
      await (typeof until === 'number' ? page.waitForTimeout(until) : until.waitFor())
      await touch('touchEnd')
    },
    async doubleTap([x, y]: Point) {
      // Both taps get the same time. Otherwise, the second would be too late on a busy machine.
      const timestamp = Date.now() / 1000
      for (const type of ['touchStart', 'touchEnd', 'touchStart', 'touchEnd'] as const) {
        const touchPoints = type === 'touchStart' ? [{ x, y }] : []
        await devTools.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp })
      }
    },
  }
}
