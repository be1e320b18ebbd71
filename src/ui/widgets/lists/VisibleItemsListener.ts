import { ListViewVisibleItemsUtil } from './ListViewVisibleItemsUtil'

const pause = 150

/** Tells which items are on the screen: after each pause in scrolling, and only when they are others than before. */
export class VisibleItemsListener<Item> {
  private last: Item[] | undefined
  private timer?: ReturnType<typeof setTimeout>

  constructor(
    private readonly scroller: HTMLElement,
    private readonly getItems: () => readonly Item[],
    private readonly onVisibleItemsChanged: (items: Item[] | undefined) => void,
  ) {
    scroller.addEventListener('scroll', this.checkSoon, { passive: true })
    this.checkSoon()
  }

  dispose(): void {
    clearTimeout(this.timer)
    this.scroller.removeEventListener('scroll', this.checkSoon)
  }

  private readonly checkSoon = () => {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.check(), pause)
  }

  private check(): void {
    const { last } = this
    const visible = ListViewVisibleItemsUtil.getVisibleItems(this.getItems(), this.scroller)
    const isSame =
      visible?.length === last?.length && (visible ?? []).every((item, at) => item === last?.[at])
    if (isSame) return
    this.last = visible
    this.onVisibleItemsChanged(visible)
  }
}
