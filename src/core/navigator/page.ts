import { action, observable } from 'mobx'
import { type ComponentType, createElement } from 'react'
import { navigator, type Route } from './Navigator'

type PageOptions = Partial<
  Pick<Route, 'kind' | 'isDismissible' | 'isAnimated' | 'slidesUp' | 'keepsKeyboardOpen'>
>

/** A page, dialog or sheet that is lazy-loaded. */
export interface Page<Props, Result> {
  /** Also identifies the page in analytics. */
  readonly name: string
  /** Resolves to the result that it's closed with, or to undefined if the user goes back. */
  open(...props: Arguments<Props>): Promise<Result | undefined>
  /**
   * Renders the page off-screen, because it's about to be opened. If the props match, `open` shows this page. Until
   * then, `useIsPrerendering` returns true in it. Returns a function that discards the page, unless it has been opened.
   */
  prerender(...props: Arguments<Props>): () => void
  /** Replaces the top page. */
  openReplacingTop(...props: Arguments<Props>): Promise<Result | undefined>
  /** Replaces all pages, for example after signing in or out. */
  openReplacingAll(...props: Arguments<Props>): void
  /** Closes the page anywhere on the stack. Does nothing if it isn't open. */
  close(result?: Result): void
  /** Loads the code of a page that is likely to be opened soon. */
  preload(): void
  /** True if the page is on the stack, even if something covers it. */
  readonly isOpen: boolean
}

/** Pages without required props can be opened with `open()`. */
type Arguments<Props> = object extends Props ? [props?: Props] : [props: Props]

/**
 * Declares a lazy-loaded page:
 *
 *     export const groupSettingsPage = page<{ group: GroupChat }>('/GroupSetPage', async () =>
 *       (await import('../groups/settings/GroupSetPage')).GroupSetPage)
 *
 *     await groupSettingsPage.open({ group })
 *
 * Small pages don't need a separate chunk: `page('/Hint', () => Hint)`.
 */
export function page<Props extends object = object, Result = void>(
  name: string,
  load: () => Promise<ComponentType<Props>> | ComponentType<Props>,
  options: PageOptions = {},
): Page<Props, Result> {
  type Code = ComponentType<Props> | Promise<unknown> | Error | undefined
  /** The component, a promise while it's loading, or the error if loading failed. Undefined before the first use. */
  const code = observable.box<Code>(undefined, { deep: false })
  const setCode = action((value: Code) => code.set(value))
  const fetchCode = async () => {
    const current = code.get()
    if (current && !(current instanceof Error)) return
    const loading = load()
    setCode(loading)
    if (loading instanceof Promise) setCode(await loading.catch((error: Error) => error))
  }
  const route = (props = {} as Props): Route => {
    void fetchCode()
    const render = () => {
      const View = code.get()
      if (View instanceof Error) throw View
      return View instanceof Promise ? undefined : createElement(View!, props)
    }
    return { kind: 'page', ...options, name, props, render, retryLoad: fetchCode }
  }
  return {
    name,
    open: (...[props]) => navigator.push<Result>(route(props)),
    prerender(...[props]) {
      const nextRoute = route(props)
      // Without its code, there is nothing to render yet.
      return nextRoute.render() ? navigator.prerender(nextRoute) : () => {}
    },
    openReplacingTop: (...[props]) => navigator.pushReplacement<Result>(route(props)),
    openReplacingAll: (...[props]) => navigator.replaceAll(route(props)),
    close(result) {
      for (const entry of navigator.stack) if (entry.name === name) navigator.remove(entry, result)
    },
    preload: () => void fetchCode(),
    get isOpen() {
      return navigator.stack.some((entry) => entry.name === name)
    },
  }
}
