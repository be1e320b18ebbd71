/** Finds the items of a list that are on the screen, or undefined if there are none. Rows need a `data-index`. */
export const ListViewVisibleItemsUtil = {
  getVisibleItems<Item>(items: readonly Item[], scroller: HTMLElement): Item[] | undefined {
    const { top, bottom } = scroller.getBoundingClientRect()
    const visible = [...scroller.querySelectorAll<HTMLElement>('[data-index]')]
      .filter((row) => {
        const rowRect = row.getBoundingClientRect()
        return rowRect.bottom > top && rowRect.top < bottom
      })
      .map((row) => items[Number(row.dataset.index)])
      .filter((item) => item !== undefined)
    return visible.length ? visible : undefined
  },
}
