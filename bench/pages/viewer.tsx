/*
 * Shows a pager with 12 zoomable pages, holding either generated photos or, with `?bare`, plain
 * colored boxes as a baseline. The photos are drawn and stored before the first render, so that
 * encoding them doesn't disturb the swipes. The pager's state is mirrored in `data-index`, which
 * tells a driver that the page is ready.
 */
import '../../src/ui/look/look.css'
import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { localFiles } from '../../src/platform/files/localFiles'
import { ViewerImage } from '../../src/ui/media/viewer/ViewerImage'
import { Zoomable, ZoomPager } from '../../src/ui/media/viewer/ZoomPager'

const count = 12

/** 12 megapixels, like photos from a phone, with different colors for each index. */
async function generatePhoto(index: number): Promise<string> {
  const canvas = new OffscreenCanvas(4000, 3000)
  const context = canvas.getContext('2d')!
  for (let spot = 0; spot < 3000; spot++) {
    // Shifts the hue by 30 degrees per photo, so the 12 photos go once around the color circle.
    context.fillStyle = `hsl(${(spot + index * 30) % 360} 70% ${30 + (spot % 50)}%)`
    context.fillRect((spot * 331) % 4000, (spot * 211) % 3000, 200, 140)
  }
  return localFiles.add(await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 }), `${index}.jpg`)
}

/**
 * Compares the whole query, so with any further parameter the page generates photos.
 */
const isBare = location.search === '?bare'
const urls = isBare
  ? []
  : await Promise.all(Array.from({ length: count }, (_, index) => generatePhoto(index)))

function Pager() {
  const [index, setIndex] = useState(0)
  return (
    <div style={{ height: '100dvh' }} data-index={index}>
      <ZoomPager count={count} index={index} onIndexChange={setIndex}>
        {(page) => (
          <Zoomable>
            {isBare ? (
              <div style={{ height: '100%', background: `hsl(${page * 40} 50% 40%)` }} />
            ) : (
              <ViewerImage item={{ url: urls[page]! }} placeholder={null} />
            )}
          </Zoomable>
        )}
      </ZoomPager>
    </div>
  )
}

createRoot(document.getElementById('root')!).render(<Pager />)
