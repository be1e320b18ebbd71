/** Data that may still be loading. */
export type AsyncState<Data> =
  { readonly isLoading: true } | { readonly isLoading: false; readonly data: Data }

/**
 * One shared object, so repeated `loading()` calls give the same reference. `never` makes it fit
 * any `Data`.
 */
const loading = { isLoading: true } as const

export const AsyncState = {
  loading: (): AsyncState<never> => loading,
  data: <Data>(data: Data): AsyncState<Data> => ({ isLoading: false, data }),
}
