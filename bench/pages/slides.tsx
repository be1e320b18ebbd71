import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { NavigatorView } from '../../src/app/navigator/NavigatorView'
import { ApiProvider } from '../../src/core/ApiProvider'
import { navigator } from '../../src/core/navigator/Navigator'
import { locator } from '../../src/core/ServiceLocator'
import { DBManager } from '../../src/database/DBManager'
import { S } from '../../src/l10n/S'
import { slideDeckPage } from '../../src/routes/pages'

await S.load('en')
// Load the code first, which the service worker has cached after the first visit.
await import('../../src/results/slides/ChatAiSlidesPptPage')
locator.put(ApiProvider, () => new ApiProvider())
await locator.put(DBManager, () => new DBManager()).initCompleter

/** Resolves to the time until the first slide is visible, in ms. */
async function openDeck(id: string): Promise<number> {
  const start = performance.now()
  void slideDeckPage.open({ conversation_id: id, link_url: 'deck.test', title: id })
  while (![...document.querySelectorAll('iframe')].some((frame) => getComputedStyle(frame).opacity !== '0')) {
    await new Promise(requestAnimationFrame)
  }
  return performance.now() - start
}
Object.assign(window, { openDeck, closeDeck: () => navigator.pop() })
navigator.replaceAll({ name: '/', kind: 'page', render: () => 'Ready' })
createRoot(document.getElementById('root')!).render(<NavigatorView />)
