// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import tellHost from './iframeBridge.js?raw'

test('a page tells its height once it is drawn, and whether anything is missing', async () => {
  vi.spyOn(document.body, 'scrollHeight', 'get').mockReturnValueOnce(0).mockReturnValue(900)
  const told = vi.spyOn(parent, 'postMessage')
  document.body.innerHTML = '<img>'
  Object.assign(document, { fonts: new EventTarget() })
  new Function(tellHost)()
  dispatchEvent(new Event('load'))
  await vi.waitFor(() => expect(told.mock.calls).toEqual([[{ height: 900 }, '*']]))

  told.mockClear()
  dispatchEvent(new Event('error'))
  expect(told).not.toHaveBeenCalled()
  document.images[0]!.dispatchEvent(new Event('error'))
  document.fonts.dispatchEvent(new Event('loadingerror'))
  expect(told.mock.calls).toEqual([
    [{ isIncomplete: true }, '*'],
    [{ isIncomplete: true }, '*'],
  ])
})
