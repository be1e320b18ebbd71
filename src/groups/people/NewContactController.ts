/*
 * Turns typed text into a debounced user search and exposes the outcome as observable state. Each
 * call of `search` updates that state at once and restarts the timer, which then starts the
 * request. A response is stored only if its text is still the current one.
 */
import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { AsyncState } from '../../core/feedback/AsyncState'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { searchUsers } from '../../model/person/peopleEndpoints'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { GroupManageUtils } from '../GroupManageUtils'

const searchDebounceMs = 200

/** Searches users while the user is typing. */
export class NewContactController {
  searchText = ''
  searchResult: AsyncState<readonly SearchUserBean[]> = AsyncState.data([])
  /** Why the search failed. */
  errorMessage = ''
  private debounceTimer?: ReturnType<typeof setTimeout>

  constructor() {
    makeObservable(this, { searchText: observable, searchResult: observableRef, errorMessage: observable })
  }

  search(text: string): void {
    clearTimeout(this.debounceTimer)
    const query = text.replace(/\s/g, '')
    const isValidQuery = GroupManageUtils.isValidSearchInput(query)
    const { searchResult } = this
    // An empty list counts as no results, so the search after a fruitless or failed one shows the
    // loading state.
    const hasResults = !searchResult.isLoading && searchResult.data.length > 0
    runInAction(() => {
      this.searchText = text
      this.errorMessage = ''
      if (!isValidQuery) this.searchResult = AsyncState.data([])
      // Keeps the results until the next response, because more letters usually match the same users.
      else if (!hasResults) this.searchResult = AsyncState.loading()
    })
    if (isValidQuery)
      this.debounceTimer = setTimeout(() => void this.fetchResults(text, query), searchDebounceMs)
  }

  /**
   * Stops a search that is still waiting for its delay; a request already sent runs on.
   */
  cancelSearch(): void {
    clearTimeout(this.debounceTimer)
  }

  private async fetchResults(text: string, query: string): Promise<void> {
    const response = await ask(searchUsers, { user_info: query })
    // Clearing the timer can't recall a request under way. If the answer for "be" arrives after
    // "ben" was typed, it is dropped here and doesn't overwrite newer state.
    if (text !== this.searchText) return
    runInAction(() => {
      this.searchResult = AsyncState.data(response.data ?? [])
      this.errorMessage = response.data ? '' : errorMessageFor(response)
    })
  }
}
