import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

/** In the order in which users see the pages. Each module belongs to the first chunk that needs it. */
const pagesByChunk = {
  start: ['main.tsx'],
  // Left to the bundler. Listed here to keep these modules out of `home`, most of which new users don't need yet.
  account: [
    'account/registration/RegisterWidget.tsx',
    'account/passwordReset/ForgetPage.tsx',
    'app/developer/showDebugButton.tsx',
  ],
  home: ['app/home/MainTabPage.tsx'],
  conversation: ['chat/GroupChatMessagePage.tsx', 'chat/warmUpChatPage.tsx'],
}

/**
 * Bundles the home page into one chunk and conversations into another. By default, the bundler makes a separate chunk
 * of every few lines that two pages share, so phones would load dozens of files at each start.
 */
export function pageChunksPlugin(): Plugin {
  const chunkByModule = new Map<string, string>()
  const chunkName = (module: string) => {
    // A chunk of its own, so that its hash changes only with pdf.js itself. See serviceWorkerPlugin.ts.
    if (module.includes('/node_modules/pdfjs-dist/')) return 'pdfjs'
    const chunk = chunkByModule.get(module)
    return chunk === 'account' ? null : chunk
  }
  return {
    name: 'zorvi-packed-pages',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: { codeSplitting: { groups: [{ name: chunkName, includeDependenciesRecursively: false }] } },
        },
      },
    }),
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle = {}, chunk: entryChunk }) {
        const homeChunk = Object.values(bundle).find((file) => file.type === 'chunk' && file.name === 'home')
        if (homeChunk?.type !== 'chunk') return
        const scripts = [homeChunk.fileName, ...homeChunk.imports].filter(
          (file) => !entryChunk?.imports.includes(file),
        )
        const styles = [...(homeChunk.viteMetadata?.importedCss ?? [])]
        const link = (file: string, attrs: Record<string, string>) =>
          ({
            tag: 'link',
            attrs: { ...attrs, crossorigin: true, href: `/${file}` },
            injectTo: 'head',
          }) as const
        return [
          ...scripts.map((file) => link(file, { 'data-home': 'modulepreload' })),
          ...styles.map((file) => link(file, { 'data-home': 'preload', as: 'style' })),
          // Inlined, because it refetches files that failed to load, and could be one of them. As a classic script, it
          // would wait for the stylesheets.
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
      chunkByModule.clear()
      const assignChunk = (module: string, chunk: string) => {
        if (chunkByModule.has(module)) return
        chunkByModule.set(module, chunk)
        for (const imported of this.getModuleInfo(module)?.importedIds ?? []) assignChunk(imported, chunk)
      }
      for (const [chunk, pages] of Object.entries(pagesByChunk)) {
        for (const page of pages)
          assignChunk(fileURLToPath(new URL(`../../src/${page}`, import.meta.url)), chunk)
      }
    },
  }
}
