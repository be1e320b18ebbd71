/*
 * Shows a refreshable list of 200 network images, whose base URL comes from the `pictures` query
 * parameter.
 */
import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { ShimmerCacheNetworkImage } from '../../src/ui/widgets/images/ShimmerCacheNetworkImage'
import { RefreshableList } from '../../src/ui/widgets/lists/RefreshableList'

const origin = new URLSearchParams(location.search).get('pictures')
const urls = Array.from({ length: 200 }, (_, index) => `${origin}/${index}.jpg`)

createRoot(document.getElementById('root')!).render(
  <RefreshableList>
    {urls.map((url) => (
      <ShimmerCacheNetworkImage key={url} url={url} width={393} height={260} borderRadius={12} />
    ))}
  </RefreshableList>,
)
