/*
 * Picks the localized label of a task: anything outside `process_list` gets the filters label, the
 * rest go by raw type, and unlisted types fall back to the task's own title.
 */
import { S } from '../../l10n/S'
import { SearchType } from '../product/SearchType'
import { getRawTaskType, type ProcessList } from './ProcessList'

export function taskTypeLabel(task: ProcessList): string {
  if (task.taskMode !== 'process_list') return S.current.filters
  // `Number` lets a type given as text, such as "3", match a numeric case. An undefined type
  // becomes NaN, which equals no case and so reaches the default.
  switch (Number(getRawTaskType(task))) {
    case SearchType.aiSlides:
      return S.current.aiSlides
    case SearchType.aiDesign:
      return S.current.aiDesign
    case SearchType.research:
      return S.current.research
    default:
      return task.title ?? ''
  }
}
