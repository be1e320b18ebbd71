/** What the work comes to. Undefined when it takes longer than `time`, in milliseconds: then it goes on by itself. */
export function withTimeout<Result>(time: number, work: Promise<Result>): Promise<Result | undefined> {
  return Promise.race([work, new Promise<undefined>((resolve) => setTimeout(resolve, time))])
}
