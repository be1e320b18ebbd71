import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { AsyncState } from '../../core/feedback/AsyncState'
import { getAddableUsers } from '../../model/person/peopleCalls'
import type { SearchUserBean } from '../../model/person/SearchUserBean'
import { GroupManageUtils } from '../GroupManageUtils'

/** A break that a person makes while writing. */
const pause = 200

/** Looks for people as they are typed. */
export class NewContactController {
  searchText = ''
  searchResult: AsyncState<readonly SearchUserBean[]> = AsyncState.data([])
  private timer?: ReturnType<typeof setTimeout>

  constructor() {
    makeObservable(this, { searchText: observable, searchResult: observableRef })
  }

  search(text: string): void {
    clearTimeout(this.timer)
    const words = text.replace(/\s/g, '')
    const isSearch = GroupManageUtils.isValidSearchInput(words)
    runInAction(() => {
      this.searchText = text
      if (!isSearch) this.searchResult = AsyncState.data([])
    })
    if (isSearch) this.timer = setTimeout(() => void this.find(text, words), pause)
  }

  stop(): void {
    clearTimeout(this.timer)
  }

  private async find(text: string, words: string): Promise<void> {
    runInAction(() => {
      this.searchResult = AsyncState.loading()
    })
    const { answer = [] } = await ask(getAddableUsers, { user_info: words })
    if (text !== this.searchText) return
    runInAction(() => {
      this.searchResult = AsyncState.data(answer)
    })
  }
}
