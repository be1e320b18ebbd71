import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

/** What a person sees one after another. */
const pagesByChunk = {
  start: ['main.tsx'],
  // Whoever has no account yet goes on here, and needs little of what comes later.
  account: [
    'account/registration/RegisterWidget.tsx',
    'account/passwordReset/ForgetPage.tsx',
    'app/developer/showDebugButton.tsx',
  ],
  home: ['app/home/MainTabPage.tsx'],
  conversation: ['chat/GroupChatMessagePage.tsx', 'chat/rehearse.tsx'],
}

/**
 * Packs the code of the home page in one file, and that of a conversation in another. Left to itself the bundler makes
 * a file of every few lines that two pages share, and at each start the phone would fetch and read dozens of them.
 */
export function pageChunksPlugin(): Plugin {
  /** By module: the first step that needs it. */
  const stepOf = new Map<string, string>()
  const name = (module: string) => {
    // By itself, so that its name changes only when it does; see serviceWorkerPlugin.ts.
    if (module.includes('/node_modules/pdfjs-dist/')) return 'pdfjs'
    const step = stepOf.get(module)
    return step === 'account' ? null : step
  }
  return {
    name: 'zorvi-packed-pages',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: { codeSplitting: { groups: [{ name, includeDependenciesRecursively: false }] } },
        },
      },
    }),
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {}, chunk: start }) {
        const home = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'home')
        if (home?.type !== 'chunk') return
        const code = [home.fileName, ...home.imports].filter((file) => !start?.imports.includes(file))
        const styles = [...(home.viteMetadata?.importedCss ?? [])]
        const link = (file: string, attrs: Record<string, string>) =>
          ({
            tag: 'link',
            attrs: { ...attrs, crossorigin: true, href: `/${file}` },
            injectTo: 'head',
          }) as const
        return [
          ...code.map((file) => link(file, { 'data-home': 'modulepreload' })),
          ...styles.map((file) => link(file, { 'data-home': 'preload', as: 'style' })),
          // As a file, it would get lost with what it fetches again. A plain script would wait for the styles.
          {
            tag: 'script',
            attrs: { type: 'module', async: true },
            children: readFileSync(new URL('../../src/early.js', import.meta.url), 'utf8'),
            injectTo: 'head',
          },
        ]
      },
    },
    buildEnd() {
      stepOf.clear()
      const follow = (module: string, step: string) => {
        if (stepOf.has(module)) return
        stepOf.set(module, step)
        for (const imported of this.getModuleInfo(module)?.importedIds ?? []) follow(imported, step)
      }
      for (const [step, pages] of Object.entries(pagesByChunk)) {
        for (const page of pages) follow(fileURLToPath(new URL(`../../src/${page}`, import.meta.url)), step)
      }
    },
  }
}
