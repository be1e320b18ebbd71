import { compareStructural, type IObservableValue, observable } from 'mobx'

/**
 * A base class whose objects have these fields, each observable by itself; an equal value is no change.
 * `makeObservable` does the same for a hundred times the price, too much where a screen waits for hundreds of objects.
 */
export function observed<Fields extends object>(defaults: Fields): new () => Fields {
  class Observed {
    readonly boxes: Partial<Record<PropertyKey, IObservableValue<unknown>>> = {}
  }
  const boxOf = ({ boxes }: Observed, name: string, value: unknown) => {
    boxes[name] ??= observable.box(value, { deep: false, equals: compareStructural })
    return boxes[name]
  }
  for (const [name, value] of Object.entries(defaults)) {
    Object.defineProperty(Observed.prototype, name, {
      get(this: Observed) {
        return boxOf(this, name, value).get()
      },
      set(this: Observed, next: unknown) {
        boxOf(this, name, value).set(next)
      },
    })
  }
  return Observed as unknown as new () => Fields
}
