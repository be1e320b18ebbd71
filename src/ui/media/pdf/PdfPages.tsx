/*
 * Shows the pages of an open PDF in one scroller, and draws only those near the viewport.
 * `DocumentZoom` reports the content width, from which each nearby page renders its canvas, and a
 * new width renders it again. The other pages keep their box, but have no canvas or text layer.
 */
import { type CSSProperties, useEffect, useRef, useState } from 'react'
import { DocumentZoom } from '../viewer/DocumentZoom'
import { usePagesNearViewport } from '../viewer/usePagesNearViewport'
import type { PdfFile } from './PdfFile'
import styles from './PdfView.module.css'

export function PdfPages({ file }: { file: PdfFile }) {
  const scroller = useRef<HTMLDivElement>(null)
  const nearbyPages = usePagesNearViewport(scroller, true)
  const [contentWidth, setContentWidth] = useState(0)
  // `detach` becomes the cleanup of the effect. React calls it without its object, so it has to
  // work without `this`.
  useEffect(() => new DocumentZoom(scroller.current!, setContentWidth).detach, [])
  return (
    <div ref={scroller} className={styles.scroller}>
      <div className={styles.pages}>
        {file.pageSizes.map(({ width, height }, page) => (
          <div
            // biome-ignore lint/suspicious/noArrayIndexKey: pages never change their order
            key={page}
            className={styles.page}
            style={{ '--page-width': width, '--page-height': height } as CSSProperties}
          >
            {contentWidth > 0 && nearbyPages.has(page) && (
              <PdfPage file={file} page={page} width={contentWidth} />
            )}
          </div>
        ))}
      </div>
    </div>
  )
}

function PdfPage({ file, page, width }: { file: PdfFile; page: number; width: number }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const text = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const abortController = new AbortController()
    // For example, a width of 400 at a pixel ratio of 3 asks for 1200 device pixels.
    file
      .renderPage(page, canvas.current!, width * devicePixelRatio, abortController.signal)
      .catch((error) => {
        if (!abortController.signal.aborted)
          console.warn(`Failed to render page ${page + 1} of a PDF:`, error)
      })
    // Cancels the outdated rendering when the width changes or the page moves out of range. The
    // rejection that follows is expected, so it isn't logged.
    return () => abortController.abort()
  }, [file, page, width])
  // Doesn't depend on `width`, because the text layer is always laid out at scale 1.
  useEffect(() => {
    file
      .renderTextLayer(page, text.current!)
      .catch((error) => console.warn('Failed to render the text layer of a PDF:', error))
  }, [file, page])

  return (
    <>
      <canvas ref={canvas} />
      <div ref={text} className={styles.text} />
    </>
  )
}
