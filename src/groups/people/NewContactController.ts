import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { AsyncState } from '../../core/feedback/AsyncState'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { searchUsers } from '../../model/person/peopleCalls'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { GroupManageUtils } from '../GroupManageUtils'

/** A break that a person makes while writing. */
const searchDebounceMs = 200

/** Looks for people as they are typed. */
export class NewContactController {
  searchText = ''
  searchResult: AsyncState<readonly SearchUserBean[]> = AsyncState.data([])
  /** Why nobody could be looked for. */
  errorMessage = ''
  private debounceTimer?: ReturnType<typeof setTimeout>

  constructor() {
    makeObservable(this, { searchText: observable, searchResult: observableRef, errorMessage: observable })
  }

  search(text: string): void {
    clearTimeout(this.debounceTimer)
    const words = text.replace(/\s/g, '')
    const isSearch = GroupManageUtils.isValidSearchInput(words)
    const { searchResult } = this
    const hasFound = !searchResult.isLoading && searchResult.data.length > 0
    runInAction(() => {
      this.searchText = text
      this.errorMessage = ''
      if (!isSearch) this.searchResult = AsyncState.data([])
      // Whoever was found stays until the next answer: more letters mostly mean the same people.
      else if (!hasFound) this.searchResult = AsyncState.loading()
    })
    if (isSearch) this.debounceTimer = setTimeout(() => void this.fetchResults(text, words), searchDebounceMs)
  }

  cancelSearch(): void {
    clearTimeout(this.debounceTimer)
  }

  private async fetchResults(text: string, words: string): Promise<void> {
    const reply = await ask(searchUsers, { user_info: words })
    if (text !== this.searchText) return
    runInAction(() => {
      this.searchResult = AsyncState.data(reply.data ?? [])
      this.errorMessage = reply.data ? '' : errorMessageFor(reply)
    })
  }
}
