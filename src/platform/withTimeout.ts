/** Resolves to undefined if the work takes longer than `timeout`, in ms. The work itself isn't canceled. */
export function withTimeout<Result>(timeout: number, work: Promise<Result>): Promise<Result | undefined> {
  return Promise.race([work, new Promise<undefined>((resolve) => setTimeout(resolve, timeout))])
}
