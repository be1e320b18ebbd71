import { ListViewVisibleItemsUtil } from './ListViewVisibleItemsUtil'

const scrollIdleDelay = 150

/** Tells which items are on the screen: after each pause in scrolling, and only when they are others than before. */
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

  private readonly scheduleCheck = () => {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.check(), scrollIdleDelay)
  }

  private check(): void {
    const { lastVisibleItems } = this
    const visible = ListViewVisibleItemsUtil.getVisibleItems(this.getItems(), this.scroller)
    const isSame =
      visible?.length === lastVisibleItems?.length &&
      (visible ?? []).every((item, at) => item === lastVisibleItems?.[at])
    if (isSame) return
    this.lastVisibleItems = visible
    this.onVisibleItemsChanged(visible)
  }
}
