import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { AsyncState } from '../../core/feedback/AsyncState'
import { failureText } from '../../l10n/failureText'
import { getAddableUsers } from '../../model/person/peopleCalls'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { GroupManageUtils } from '../GroupManageUtils'

/** A break that a person makes while writing. */
const pause = 200

/** Looks for people as they are typed. */
export class NewContactController {
  searchText = ''
  searchResult: AsyncState<readonly SearchUserBean[]> = AsyncState.data([])
  /** Why nobody could be looked for. */
  failure = ''
  private timer?: ReturnType<typeof setTimeout>

  constructor() {
    makeObservable(this, { searchText: observable, searchResult: observableRef, failure: observable })
  }

  search(text: string): void {
    clearTimeout(this.timer)
    const words = text.replace(/\s/g, '')
    const isSearch = GroupManageUtils.isValidSearchInput(words)
    const { searchResult } = this
    const hasFound = !searchResult.isLoading && searchResult.data.length > 0
    runInAction(() => {
      this.searchText = text
      this.failure = ''
      if (!isSearch) this.searchResult = AsyncState.data([])
      // Whoever was found stays until the next answer: more letters mostly mean the same people.
      else if (!hasFound) this.searchResult = AsyncState.loading()
    })
    if (isSearch) this.timer = setTimeout(() => void this.find(text, words), pause)
  }

  stop(): void {
    clearTimeout(this.timer)
  }

  private async find(text: string, words: string): Promise<void> {
    const reply = await ask(getAddableUsers, { user_info: words })
    if (text !== this.searchText) return
    runInAction(() => {
      this.searchResult = AsyncState.data(reply.answer ?? [])
      this.failure = reply.answer ? '' : failureText(reply)
    })
  }
}
