import { type ComponentType, createElement, lazy } from 'react'
import { navigator, type Route } from './Navigator'

type Look = Partial<Pick<Route, 'kind' | 'isDismissible' | 'isAnimated'>>

/** A page, dialog or sheet whose code comes when it is first opened. */
export interface Page<Props, Result> {
  /** What analytics and other features know it by. */
  readonly name: string
  /** Resolves to what it was closed with; undefined when the user just went back. */
  open(props: Props): Promise<Result | undefined>
  /** In place of the page on top. */
  openInstead(props: Props): Promise<Result | undefined>
  /** Fetches the code for a page that is likely to be opened soon. */
  preload(): void
  /** It lies on the stack, covered or not. */
  readonly isOpen: boolean
}

/**
 * Declares a page beside the door through which others reach it:
 *
 *     export const groupSetPage = page<{ group: GroupChat }>('/GroupSetPage', async () =>
 *       (await import('./settings/GroupSetPage')).GroupSetPage)
 *
 *     await groupSetPage.open({ group })
 */
export function page<Props extends object = object, Result = void>(
  name: string,
  load: () => Promise<ComponentType<Props>>,
  look: Look = {},
): Page<Props, Result> {
  const View = lazy(async () => ({ default: await load() })) as unknown as ComponentType<Props>
  const route = (props: Props): Route => ({
    kind: 'page',
    ...look,
    name,
    render: () => createElement(View, props),
  })
  return {
    name,
    open: (props) => navigator.push<Result>(route(props)),
    openInstead: (props) => navigator.pushReplacement<Result>(route(props)),
    // Without a network there is none; opening it will say so.
    preload: () => void load().catch(() => {}),
    get isOpen() {
      return navigator.stack.some((entry) => entry.name === name)
    },
  }
}
