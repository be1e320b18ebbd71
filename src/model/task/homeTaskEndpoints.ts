import { endpoint } from '../../core/api/endpoint'
import { integer, listOf, strictly, text } from '../../core/json/Codec'
import { HomeTaskItem } from './HomeTaskItem'

/** The assistant's tasks for the user; `is_favoured` is "1" or "0". */
export const getHomePageTasks = endpoint(
  'GET',
  '/api/conversations',
  { is_favoured: text, skip: integer, limit: integer },
  strictly(listOf(HomeTaskItem)),
)
