/*
 * Runs the app's own API client against a back end in the same process, through a `fetch` that can
 * drop a response after the request was handled. Losing the response to a group creation twice
 * must still leave one group. Repeating an earlier rename afterwards must count as a new request.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { ApiProvider } from '../src/core/ApiProvider'
import { ask } from '../src/core/api/ask'
import { locator } from '../src/core/ServiceLocator'
import { createGroup } from '../src/model/group/memberEndpoints'
import { renameGroup } from '../src/model/group/settingEndpoints'
import { signInByEmail } from '../src/model/person/signInEndpoints'
import { createApp } from './createApp'
import { Store } from './Store'

test('a retry after a lost response has no effect, but the same request later on does', async () => {
  const store = new Store()
  const app = createApp(store, { skipsDelays: true })
  let isResponseLost = false
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  vi.stubGlobal('fetch', async (url: URL, { method, headers, body }: RequestInit) => {
    const request = {
      method: method as 'POST',
      url: url.pathname,
      headers: headers as Record<string, string>,
    }
    // The back end has already made its changes when the response gets lost, so a retry could make
    // them twice.
    const reply = await app.inject({ ...request, ...(body && { payload: String(body) }) })
    if (isResponseLost) throw new TypeError('Failed to fetch')
    return new Response(reply.body, { status: reply.statusCode })
  })
  locator.delete(ApiProvider)
  const api = locator.put(ApiProvider, () => new ApiProvider())
  const login = await ask(signInByEmail, { email: 'ana@zorvi.test', password: 'zorvi-demo-1' })
  api.token = `Bearer ${login.data!.access_token}`
  const withLostResponse = async (send: () => Promise<unknown>) => {
    isResponseLost = true
    await send()
    isResponseLost = false
  }

  const groups = store.collection<{ name: string }>('groups')
  const countBefore = groups.all().length
  const create = () =>
    ask(createGroup, { source: 2, is_pre_existing_artifact: false, cardinality: 1, group_name: 'Trip' })
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  // The attempts come at 0, 100 and 200 s. The third one drops entries last used at 80 s or
  // before, so it finds the response only because the second attempt moved `lastUsedAt` to 100 s.
  for (const _ of [1, 2]) {
    await withLostResponse(create)
    // Shorter than the cache keeps a response, but the two pauses together are longer.
    vi.setSystemTime(Date.now() + 100_000)
  }
  const group_id = (await create()).data!.cooperation_group_id
  await withLostResponse(() => ask(renameGroup, { group_id, new_name: 'A' }))
  // If the last rename got the cached response of the lost one, the name would stay 'B'.
  for (const new_name of ['B', 'A']) await ask(renameGroup, { group_id, new_name })
  const created = groups.all().slice(countBefore)
  expect(created.map(({ name }) => name)).toEqual(['A'])
})
