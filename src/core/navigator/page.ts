import { type ComponentType, createElement, lazy } from 'react'
import { navigator, type Route } from './Navigator'

type Look = Partial<Pick<Route, 'kind' | 'isDismissible' | 'isAnimated' | 'isRising' | 'leavesKeyboard'>>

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
  prepare(...props: Arguments<Props>): () => void
  /** In place of the page on top. */
  openInstead(...props: Arguments<Props>): Promise<Result | undefined>
  /** In place of all pages, as after signing in or out. */
  openAlone(...props: Arguments<Props>): void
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
  look: Look = {},
): Page<Props, Result> {
  let code: Promise<ComponentType<Props>> | ComponentType<Props> | undefined
  const fetchCode = () => {
    if (code) return code
    const coming = load()
    code = coming
    if (coming instanceof Promise) {
      coming.then(
        (View) => {
          code = View
        },
        // The page says so, and tries again; so does the next opening.
        () => {
          code = undefined
        },
      )
    }
    return coming
  }
  const view = () => {
    const fetched = fetchCode()
    return fetched instanceof Promise
      ? (lazy(async () => ({ default: await fetched })) as unknown as ComponentType<Props>)
      : fetched
  }
  const route = (props = {} as Props): Route => {
    let View = view()
    const fetchAgain = () => {
      View = view()
    }
    return { kind: 'page', ...look, name, props, render: () => createElement(View, props), fetchAgain }
  }
  return {
    name,
    open: (...[props]) => navigator.push<Result>(route(props)),
    // Without its code there is nothing to draw.
    prepare: (...[props]) => (fetchCode() instanceof Promise ? () => {} : navigator.prepare(route(props))),
    openInstead: (...[props]) => navigator.pushReplacement<Result>(route(props)),
    openAlone: (...[props]) => navigator.replaceAll(route(props)),
    close(result) {
      for (const entry of navigator.stack) if (entry.name === name) navigator.remove(entry, result)
    },
    preload: () => void fetchCode(),
    get isOpen() {
      return navigator.stack.some((entry) => entry.name === name)
    },
  }
}
