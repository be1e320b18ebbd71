import type { Collection, Store } from '../Store'

interface Picture {
  url: string
  title: string
  width: number
  height: number
}

export interface Report {
  title: string
  /** Markdown. */
  content: string
  imgs_url: Picture[]
}

interface DeckFiles {
  file_url: string
  cover: string
  imgs_url: Picture[]
}

/** What the assistant has made, by the conversation id that its cards carry. */
export class Products {
  readonly reports: Collection<Report>
  /** Each page is an HTML document, 1280 pixels wide. */
  readonly decks: Collection<{ title: string; pages: string[] }>
  readonly deckFiles: Collection<DeckFiles>

  constructor(store: Store) {
    this.reports = store.collection('assistant.reports')
    this.decks = store.collection('assistant.decks')
    this.deckFiles = store.collection('deckFiles')
  }
}

const asText = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

export function writeReport(topic: string, pictures: Picture[]): Report {
  return {
    title: topic,
    imgs_url: pictures,
    content: `# ${topic}

## In short

- There is **no single best answer**, but there is a clear first choice for most people
- The cost is easy to see; the **time** it takes is what surprises
- Starting small this month beats planning until summer

## How we looked at it

We compared three ways to go about it and gave points for cost, effort and how happy people are a year later.

| | Cost | Effort | After a year |
|---|:---:|:---:|:---:|
| **Start simple** | low | low | ★★★★☆ |
| **Go all in** | high | high | ★★★★★ |
| **Wait and see** | none | none | ★★☆☆☆ |

## What stands out

1. People who **began with a trial** stayed with it twice as often
2. Doing it **together** matters more than doing it well
3. The second month is the hardest. Plan something nice for it

> “I only regret the weeks I spent comparing.”

## What we suggest

Agree on a small first step, put it into the calendar, and look at it again after four weeks. Ask me then, and I will update this report with what you have learned.
`,
  }
}

export function writeDeck(title: string): { title: string; pages: string[] } {
  const page = (background: string, body: string) => `<!DOCTYPE html>
<html lang="en"><head><meta charset="utf-8"><style>
*{margin:0;box-sizing:border-box}body{width:1280px;height:720px;padding:96px;background:${background};color:#fff;
font-family:system-ui,sans-serif;display:flex;flex-direction:column;justify-content:center;gap:36px}
h1{font-size:76px;line-height:1.1}h2{font-size:54px}p,li{font-size:32px;line-height:1.5}ol,ul{padding-left:1.2em}
.row{display:flex;gap:32px}.row div{flex:1;padding:36px;border-radius:24px;background:#ffffff24}.row b{display:block;font-size:44px}
</style></head><body>${body}</body></html>`
  const name = asText(title)
  return {
    title,
    pages: [
      page(
        'linear-gradient(135deg,#ff9f7c,#c4519c)',
        `<h1>${name}</h1><p>What it is, why now, and how we begin</p>`,
      ),
      page(
        '#253250',
        '<h2>Why now</h2><ul><li>Everybody has asked for it at least once</li><li>The first step is cheap and easy to undo</li><li>Waiting costs more than trying</li></ul>',
      ),
      page(
        '#3d2a86',
        '<h2>Three ways to do it</h2><div class="row"><div><b>Small</b>One evening, one person</div><div><b>Together</b>A month, the whole group</div><div><b>All in</b>A season, with a budget</div></div>',
      ),
      page(
        '#0f4c5c',
        '<h2>The next four weeks</h2><ol><li>Agree on who is in</li><li>Try it once</li><li>Talk about what worked</li><li>Decide</li></ol>',
      ),
      page(
        'linear-gradient(135deg,#8682ef,#3d2a86)',
        '<h1>Shall we?</h1><p>Say yes in the chat, and Zorvi writes down the tasks.</p>',
      ),
    ],
  }
}

/** For whoever opens a product's address in a browser. */
export const pageOf = ({ title, content }: Pick<Report, 'title' | 'content'>) =>
  `<!DOCTYPE html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${asText(title)}</title>
<body style="max-width:42rem;margin:2rem auto;padding:0 1rem;font:1.05rem/1.6 system-ui;white-space:pre-wrap">${asText(content)}</body></html>`
