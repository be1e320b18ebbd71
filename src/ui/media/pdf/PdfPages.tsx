import { type CSSProperties, useEffect, useRef, useState } from 'react'
import { PinchZoom } from '../viewer/PinchZoom'
import { usePagesNearViewport } from '../viewer/usePagesNearViewport'
import type { PdfFile } from './PdfFile'
import styles from './PdfView.module.css'

export function PdfPages({ file }: { file: PdfFile }) {
  const scroller = useRef<HTMLDivElement>(null)
  const near = usePagesNearViewport(scroller, true)
  const [across, setAcross] = useState(0)
  useEffect(() => new PinchZoom(scroller.current!, setAcross).detach, [])
  return (
    <div ref={scroller} className={styles.scroller}>
      <div className={styles.pages}>
        {file.pageSizes.map(({ width, height }, page) => (
          <div
            // biome-ignore lint/suspicious/noArrayIndexKey: a page is its number
            key={page}
            className={styles.page}
            style={{ '--page-width': width, '--page-height': height } as CSSProperties}
          >
            {across > 0 && near.has(page) && <PdfPage file={file} page={page} width={across} />}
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
    const drawing = new AbortController()
    file.renderPage(page, canvas.current!, width * devicePixelRatio, drawing.signal).catch((error) => {
      if (!drawing.signal.aborted) console.warn(`Page ${page + 1} of a PDF can't be drawn:`, error)
    })
    return () => drawing.abort()
  }, [file, page, width])
  useEffect(() => {
    file
      .renderTextLayer(page, text.current!)
      .catch((error) => console.warn('A PDF keeps its text to itself:', error))
  }, [file, page])

  return (
    <>
      <canvas ref={canvas} />
      <div ref={text} className={styles.text} />
    </>
  )
}
