import type { ImHandlers } from './ImClient'

/** A handler call as plain data, which can be stored and sent to other tabs. */
export type ImEvent = {
  [Kind in keyof ImHandlers]: {
    [Name in keyof ImHandlers[Kind]]: {
      kind: Kind
      name: Name
      args: ImHandlers[Kind][Name] extends (...args: infer Args) => void ? Args : never
    }
  }[keyof ImHandlers[Kind]]
}[keyof ImHandlers]
