// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import tellHost from './tellHost.js?raw'

test('a page that is loaded before it is drawn tells its height once it has one', async () => {
  // Only the first read gives 0, as before layout. A script that sends the first height it reads
  // would fail here.
  vi.spyOn(document.body, 'scrollHeight', 'get').mockReturnValueOnce(0).mockReturnValue(900)
  const told = vi.spyOn(parent, 'postMessage')
  new Function(tellHost)()
  dispatchEvent(new Event('load'))

  await vi.waitFor(() => expect(told.mock.calls).toEqual([[{ height: 900 }, '*']]))
})
