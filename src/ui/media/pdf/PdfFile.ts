import {
  GlobalWorkerOptions,
  getDocument,
  type PDFDocumentProxy,
  TextLayer,
  version,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

GlobalWorkerOptions.workerSrc = workerUrl

/** Where the library finds what a PDF needs and doesn't bring; see scripts/vite/libraryFilesPlugin.ts. */
const pdfjsAssetsPath = `/assets/pdfjs-${version}`
const pdfjsAssetUrls = {
  cMapUrl: `${pdfjsAssetsPath}/cmaps/`,
  standardFontDataUrl: `${pdfjsAssetsPath}/standard_fonts/`,
  wasmUrl: `${pdfjsAssetsPath}/wasm/`,
}

export interface PdfPageSize {
  width: number
  height: number
}

/** The pixels of a page that a phone can draw at once. */
const maxPixels = 16_000_000

/** An open PDF. Only this file knows the library, which comes with it when the first PDF is opened. */
export class PdfFile {
  private constructor(
    private readonly document: PDFDocumentProxy,
    /** In order. */
    readonly pageSizes: readonly PdfPageSize[],
  ) {}

  /** Rejects when it is no PDF, or one that wants a password. */
  static async open(file: Blob): Promise<PdfFile> {
    await prefetchWorker()
    const document = await getDocument({ data: await file.arrayBuffer(), ...pdfjsAssetUrls }).promise
    const numbers = Array.from({ length: document.numPages }, (_, index) => index + 1)
    const sizes = await Promise.all(
      numbers.map(async (number) => {
        const { width, height } = (await document.getPage(number)).getViewport({ scale: 1 })
        return { width, height }
      }),
    )
    return new PdfFile(document, sizes)
  }

  /** Draws a page as wide as this, in pixels of the screen. Aborted, it leaves the canvas as it is. */
  async renderPage(
    index: number,
    canvas: HTMLCanvasElement,
    width: number,
    signal: AbortSignal,
  ): Promise<void> {
    const page = await this.document.getPage(index + 1)
    if (signal.aborted) return
    const size = this.pageSizes[index]!
    const scale = Math.min(width / size.width, Math.sqrt(maxPixels / (size.width * size.height)))
    const viewport = page.getViewport({ scale })
    const drawing = Object.assign(document.createElement('canvas'), {
      width: Math.round(viewport.width),
      height: Math.round(viewport.height),
    })
    const task = page.render({ canvas: drawing, viewport })
    signal.addEventListener('abort', () => task.cancel())
    await task.promise
    // In one stroke: the coarse drawing stays until the fine one is there.
    Object.assign(canvas, { width: drawing.width, height: drawing.height })
    canvas.getContext('2d')!.drawImage(drawing, 0, 0)
  }

  /** Lays the text over its drawing, invisible, so that it can be selected. */
  async renderTextLayer(index: number, container: HTMLElement): Promise<void> {
    const page = await this.document.getPage(index + 1)
    const textContentSource = page.streamTextContent()
    await new TextLayer({ textContentSource, container, viewport: page.getViewport({ scale: 1 }) }).render()
  }

  close(): void {
    void this.document.loadingTask.destroy()
  }
}

/** So that it is on the phone when the library asks: once it doesn't get it, it opens no PDF until the app starts anew. */
async function prefetchWorker(): Promise<void> {
  const { type } = await (await fetch(workerUrl)).blob()
  if (!type.includes('javascript')) throw new Error(`${workerUrl} was answered with "${type}"`)
}
