// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import bridgeScript from './iframeBridge.js?raw'

test('reports the height of the page once it has one, and files that failed to load', async () => {
  // The first read gives 0, so the bridge has to wait for an animation frame, where it reads and
  // sends 900.
  vi.spyOn(document.body, 'scrollHeight', 'get').mockReturnValueOnce(0).mockReturnValue(900)
  const postMessage = vi.spyOn(parent, 'postMessage')
  document.body.innerHTML = '<img>'
  // The bridge adds a listener to `document.fonts` as soon as it runs, so this has to exist
  // before.
  Object.assign(document, { fonts: new EventTarget() })
  new Function(bridgeScript)()
  dispatchEvent(new Event('load'))
  await vi.waitFor(() => expect(postMessage.mock.calls).toEqual([[{ height: 900 }, '*']]))

  postMessage.mockClear()
  // The target is the window, not an element, so nothing is reported.
  dispatchEvent(new Event('error'))
  expect(postMessage).not.toHaveBeenCalled()
  // This event doesn't bubble. The bridge gets it because it listens in the capture phase.
  document.images[0]!.dispatchEvent(new Event('error'))
  document.fonts.dispatchEvent(new Event('loadingerror'))
  expect(postMessage.mock.calls).toEqual([
    [{ isIncomplete: true }, '*'],
    [{ isIncomplete: true }, '*'],
  ])
})
