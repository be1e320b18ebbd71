import { action, observable } from 'mobx'
import { type ComponentType, createElement } from 'react'
import { navigator, type Route } from './Navigator'

type PageOptions = Partial<
  Pick<Route, 'kind' | 'isDismissible' | 'isAnimated' | 'slidesUp' | 'keepsKeyboardOpen'>
>

/** A page, dialog or sheet whose code comes when it is first opened. */
export interface Page<Props, Result> {
  /** What analytics and other features know it by. */
  readonly name: string
  /** Resolves to what it was closed with; undefined when the user just went back. */
  open(...props: Arguments<Props>): Promise<Result | undefined>
  /**
   * Draws the page where nobody sees it, for it is about to be opened: with the same props, `open` takes this one. Until
   * then `useIsOpen` is false in it. Returns the way to put it away; nothing happens when it is open.
   */
  prerender(...props: Arguments<Props>): () => void
  /** In place of the page on top. */
  openReplacingTop(...props: Arguments<Props>): Promise<Result | undefined>
  /** In place of all pages, as after signing in or out. */
  openReplacingAll(...props: Arguments<Props>): void
  /** Closes it wherever it lies; nothing happens when it isn't open. */
  close(result?: Result): void
  /** Fetches the code for a page that is likely to be opened soon; it opens at once then. */
  preload(): void
  /** It lies on the stack, covered or not. */
  readonly isOpen: boolean
}

/** A page without anything to hand over is opened by `open()`. */
type Arguments<Props> = object extends Props ? [props?: Props] : [props: Props]

/**
 * Declares a page, apart from its code:
 *
 *     export const groupSetPage = page<{ group: GroupChat }>('/GroupSetPage', async () =>
 *       (await import('../groups/settings/GroupSetPage')).GroupSetPage)
 *
 *     await groupSetPage.open({ group })
 *
 * One so small that its code may come at once is named without `import`: `page('/Hint', () => Hint)`.
 */
export function page<Props extends object = object, Result = void>(
  name: string,
  load: () => Promise<ComponentType<Props>> | ComponentType<Props>,
  look: PageOptions = {},
): Page<Props, Result> {
  type Code = ComponentType<Props> | Promise<unknown> | Error | undefined
  /** Here, on its way, or why it got lost; undefined until somebody asks for it. */
  const code = observable.box<Code>(undefined, { deep: false })
  const setCode = action((value: Code) => code.set(value))
  const fetchCode = async () => {
    const known = code.get()
    if (known && !(known instanceof Error)) return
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
    return { kind: 'page', ...look, name, props, render, retryLoad: fetchCode }
  }
  return {
    name,
    open: (...[props]) => navigator.push<Result>(route(props)),
    prerender(...[props]) {
      const next = route(props)
      // Without its code there is nothing to draw.
      return next.render() ? navigator.prerender(next) : () => {}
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
