import { observable, runInAction } from 'mobx'
import { isLanguage, type Language } from './languages'
import type { Messages } from './Messages'

const messageFiles = import.meta.glob<string[]>('./messages/*.json', { import: 'default' })

/**
 * The texts of the interface, as `S.current.signIn`; those with arguments are functions. An observer that reads
 * one is drawn again when the language changes. The build turns each name into its number (scripts/vite/messagesPlugin.ts),
 * so always write `S.current.` in front of it.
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

  /** Fetches the language's texts first, so that everything switches at once; any other code means English. */
  async load(code: string): Promise<void> {
    const language = isLanguage(code) ? code : 'en'
    const texts = await messageFiles[`./messages/${language}.json`]!()
    runInAction(() => this.active.set({ language, texts }))
    if (typeof document !== 'undefined') document.documentElement.lang = language
  }

  text(place: number): string {
    return this.active.get().texts[place] ?? ''
  }

  format(place: number, ...values: (string | number)[]): string {
    return this.text(place).replace(/\{(\d)\}/g, (_, number) => String(values[Number(number) - 1] ?? ''))
  }
}

export const S = new Texts()
