/** Which items of a list are on the screen. Each row carries its place in the list as `data-index`. */
export const ListViewVisibleItemsUtil = {
  getVisibleItems<Item>(items: readonly Item[], scroller: HTMLElement): Item[] | undefined {
    const { top, bottom } = scroller.getBoundingClientRect()
    const visible = [...scroller.querySelectorAll<HTMLElement>('[data-index]')]
      .filter((row) => {
        const place = row.getBoundingClientRect()
        return place.bottom > top && place.top < bottom
      })
      .map((row) => items[Number(row.dataset.index)])
      .filter((item) => item !== undefined)
    return visible.length ? visible : undefined
  },
}
