import {
  GlobalWorkerOptions,
  getDocument,
  type PDFDocumentProxy,
  TextLayer,
  version,
} from 'pdfjs-dist/legacy/build/pdf.mjs'
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

GlobalWorkerOptions.workerSrc = workerUrl

/** Character maps, fonts and decoders that PDFs may need but don't contain, see scripts/vite/libraryFilesPlugin.ts. */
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

/** The largest canvas that phones can render. */
const maxPixels = 16_000_000

/** An open PDF. No other file imports the PDF library, so that it's only loaded with the first PDF. */
export class PdfFile {
  private constructor(
    private readonly document: PDFDocumentProxy,
    readonly pageSizes: readonly PdfPageSize[],
  ) {}

  /** Rejects if the file isn't a PDF or needs a password. */
  static async open(file: Blob): Promise<PdfFile> {
    await prefetchWorker()
    const document = await getDocument({ data: await file.arrayBuffer(), ...pdfjsAssetUrls }).promise
    const pageNumbers = Array.from({ length: document.numPages }, (_, index) => index + 1)
    const sizes = await Promise.all(
      pageNumbers.map(async (pageNumber) => {
        const { width, height } = (await document.getPage(pageNumber)).getViewport({ scale: 1 })
        return { width, height }
      }),
    )
    return new PdfFile(document, sizes)
  }

  /** Renders a page with the given width in device pixels. If aborted, the canvas stays as it is. */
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
    const offscreenCanvas = Object.assign(document.createElement('canvas'), {
      width: Math.round(viewport.width),
      height: Math.round(viewport.height),
    })
    const task = page.render({ canvas: offscreenCanvas, viewport })
    signal.addEventListener('abort', () => task.cancel())
    await task.promise
    // Copy the finished page at once, so that the previous, coarser one stays visible until then.
    Object.assign(canvas, { width: offscreenCanvas.width, height: offscreenCanvas.height })
    canvas.getContext('2d')!.drawImage(offscreenCanvas, 0, 0)
  }

  /** Renders the text as an invisible layer on top of the canvas, so that it can be selected. */
  async renderTextLayer(index: number, container: HTMLElement): Promise<void> {
    const page = await this.document.getPage(index + 1)
    const textContentSource = page.streamTextContent()
    await new TextLayer({ textContentSource, container, viewport: page.getViewport({ scale: 1 }) }).render()
  }

  close(): void {
    void this.document.loadingTask.destroy()
  }
}

/** Makes sure that the worker is cached. If the library can't load it once, no PDF opens until the app restarts. */
async function prefetchWorker(): Promise<void> {
  const { type } = await (await fetch(workerUrl)).blob()
  if (!type.includes('javascript')) throw new Error(`${workerUrl} returned "${type}" instead of JavaScript`)
}
