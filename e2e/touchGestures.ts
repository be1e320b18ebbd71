import type { Locator, Page } from '@playwright/test'

type Point = readonly [x: number, y: number]

/** Real touches, which the browser turns into gestures as it does on a phone. */
export async function touchGestures(page: Page) {
  const browser = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(([x, y], id) => ({ x, y, id })),
    })

  /** Each finger goes from its first point to its second. */
  const drag = async (...fingers: (readonly [from: Point, to: Point])[]) => {
    const steps = 8
    const at = (step: number) =>
      fingers.map(
        ([[x, y], to]): Point => [x + ((to[0] - x) * step) / steps, y + ((to[1] - y) * step) / steps],
      )
    for (let count = 1; count <= fingers.length; count++) await touch('touchStart', ...at(0).slice(0, count))
    for (let step = 1; step <= steps; step++) {
      await touch('touchMove', ...at(step))
      await page.waitForTimeout(10)
    }
    await touch('touchEnd')
  }
  return {
    touch,
    move: drag,
    /** So many milliseconds, or until something has come up: a busy machine takes its time. */
    async longPress(point: Point, until: number | Locator = 600) {
      await touch('touchStart', point)
      await (typeof until === 'number' ? page.waitForTimeout(until) : until.waitFor())
      await touch('touchEnd')
    },
    async doubleTap([x, y]: Point) {
      // Both at one time: on a busy machine, the second would come too late.
      const timestamp = Date.now() / 1000
      for (const type of ['touchStart', 'touchEnd', 'touchStart', 'touchEnd'] as const) {
        const touchPoints = type === 'touchStart' ? [{ x, y }] : []
        await browser.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp })
      }
    },
  }
}
