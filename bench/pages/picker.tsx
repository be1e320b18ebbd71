/*
 * Shows a page with a single button that opens the photo picker on 24 large imported photos.
 * Texts, picker code and photos are awaited before the first render, so once the button is
 * visible, that preparation is over and opening the picker can be measured alone.
 */
import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { NavigatorView } from '../../src/app/navigator/NavigatorView'
import { navigator } from '../../src/core/navigator/Navigator'
import { S } from '../../src/l10n/S'
import { importedPhotos } from '../../src/ui/media/picker/importedPhotos'
import { multiPhotoPickerPage } from '../../src/ui/pages'

const open = () => void multiPhotoPickerPage.open({ maxCount: 3, onSelected: () => {} })

/** As large as photos from a phone. */
async function generatePhoto(): Promise<Blob> {
  const canvas = new OffscreenCanvas(4000, 3000)
  const context = canvas.getContext('2d')!
  // 331 shares no factor with 4000, so the 4,000 spots start at 4,000 different x positions and
  // leave detail across the whole picture.
  for (let spot = 0; spot < 4000; spot++) {
    context.fillStyle = `hsl(${spot % 360} 70% ${30 + (spot % 50)}%)`
    context.fillRect((spot * 331) % 4000, (spot * 211) % 3000, 200, 140)
  }
  return canvas.convertToBlob({ type: 'image/jpeg' })
}

await S.load('en')
// Load the code first, which the service worker has cached after the first visit.
await import('../../src/ui/media/picker/ImagePickerPageOnlyFilters')
/**
 * Drawn and encoded once, since the 24 files can share its bytes and differ just in name.
 */
const photo = await generatePhoto()
await importedPhotos.add(
  Array.from({ length: 24 }, (_, index) => new File([photo], `photo-${index}.jpg`, { type: 'image/jpeg' })),
)
navigator.replaceAll({
  name: '/',
  kind: 'page',
  render: () => (
    <button type="button" onClick={open}>
      Choose
    </button>
  ),
})
createRoot(document.getElementById('root')!).render(<NavigatorView />)
