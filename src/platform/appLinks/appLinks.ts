/** The addresses that lead from elsewhere into the app. */
export const appLinks = {
  /** The address that opened the app; undefined when it was just opened. */
  initialLink(): string | undefined {
    const { pathname, search, href } = location
    return pathname === '/' && search === '' ? undefined : href
  },

  /** It has been followed: a reload begins at the first page. Until then, a reload comes back to it. */
  done(): void {
    history.replaceState(history.state, '', '/')
  },
}
