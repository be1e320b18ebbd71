import { observable, runInAction } from 'mobx'
import { isLanguage, type Language } from './languages'
import type { Messages } from './Messages'

const messageFiles = import.meta.glob<string[]>('./messages/*.json', { import: 'default' })

/**
 * The UI texts, as in `S.current.signIn`. Texts with parameters are functions. MobX observers re-render when the
 * language changes. Always write `S.current.<name>` in full, because the build replaces names by numbers
 * (scripts/vite/l10nPlugin.ts).
 */
class Texts {
  declare readonly current: Messages

  private readonly active = observable.box<{ language: Language; texts: readonly string[] }>(
    { language: 'en', texts: [] },
    { deep: false },
  )

  get language(): Language {
    return this.active.get().language
  }

  /** Loads the texts before switching, so that the whole UI changes at once. Unknown codes mean English. */
  async load(code: string): Promise<void> {
    const language = isLanguage(code) ? code : 'en'
    const texts = await messageFiles[`./messages/${language}.json`]!()
    runInAction(() => this.active.set({ language, texts }))
    if (typeof document !== 'undefined') document.documentElement.lang = language
  }

  text(index: number): string {
    return this.active.get().texts[index] ?? ''
  }

  format(index: number, ...values: (string | number)[]): string {
    return this.text(index).replace(/\{(\d)\}/g, (_, number) => String(values[Number(number) - 1] ?? ''))
  }
}

export const S = new Texts()
