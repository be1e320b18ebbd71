/*
 * Restarts a timer at each scroll event, and looks up the visible items once it runs out. The
 * constructor schedules a check too, so the first report needs no scrolling. Items are read at the
 * time of the check, so the list may change in between. Whoever creates a listener has to dispose
 * of it.
 */
import { ListViewVisibleItemsUtil } from './ListViewVisibleItemsUtil'

const scrollIdleDelay = 150

/** Reports the visible items when scrolling pauses, but only if they have changed. */
export class VisibleItemsListener<Item> {
  private lastVisibleItems: Item[] | undefined
  private timer?: ReturnType<typeof setTimeout>

  constructor(
    private readonly scroller: HTMLElement,
    private readonly getItems: () => readonly Item[],
    private readonly onVisibleItemsChanged: (items: Item[] | undefined) => void,
  ) {
    scroller.addEventListener('scroll', this.scheduleCheck, { passive: true })
    this.scheduleCheck()
  }

  dispose(): void {
    clearTimeout(this.timer)
    this.scroller.removeEventListener('scroll', this.scheduleCheck)
  }

  /**
   * An arrow function in a field keeps `this` and stays the same function, which
   * `removeEventListener` needs.
   */
  private readonly scheduleCheck = () => {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.check(), scrollIdleDelay)
  }

  private check(): void {
    const { lastVisibleItems } = this
    const visible = ListViewVisibleItemsUtil.getVisibleItems(this.getItems(), this.scroller)
    // Compares by identity and order. `undefined` differs from an empty array, but equals the
    // initial value, so nothing is reported for it at the start.
    const isSame =
      visible?.length === lastVisibleItems?.length &&
      (visible ?? []).every((item, index) => item === lastVisibleItems?.[index])
    if (isSame) return
    this.lastVisibleItems = visible
    this.onVisibleItemsChanged(visible)
  }
}
