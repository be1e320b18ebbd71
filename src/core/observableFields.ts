import { compareStructural, createAtom, type IAtom } from 'mobx'

/**
 * Creates a base class with these fields, each of them observable. `makeObservable` does the same but takes 100 times
 * as long, too slow for a screen that creates hundreds of objects.
 */
export function observableFields<Fields extends object>(defaults: Fields): new () => Fields {
  class Observed {
    readonly values: Record<string, unknown> = { ...(defaults as Record<string, unknown>) }
    /** Created when a field is read for the first time. */
    readonly atoms: Partial<Record<string, IAtom>> = {}
  }
  for (const name of Object.keys(defaults)) {
    Object.defineProperty(Observed.prototype, name, {
      enumerable: true,
      get(this: Observed) {
        this.atoms[name] ??= createAtom(name)
        this.atoms[name].reportObserved()
        return this.values[name]
      },
      set(this: Observed, value: unknown) {
        if (compareStructural(this.values[name], value)) return
        this.values[name] = value
        this.atoms[name]?.reportChanged()
      },
    })
  }
  return Observed as unknown as new () => Fields
}
