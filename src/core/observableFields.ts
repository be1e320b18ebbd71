import { compareStructural, createAtom, type IAtom } from 'mobx'

/**
 * A base class whose objects have these fields, each observable by itself; an equal value is no change.
 * `makeObservable` does the same for a hundred times the price, too much where a screen waits for hundreds of objects.
 */
export function observableFields<Fields extends object>(defaults: Fields): new () => Fields {
  class Observed {
    readonly values: Record<string, unknown> = { ...(defaults as Record<string, unknown>) }
    /** Of the fields that have been read. */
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
