import { app1Marker, readJpegSegments } from './readJpegSegments'

/**
 * Cuts EXIF data, and XMP data with a location, out of a JPEG without encoding it again. Only for upright photos, because
 * EXIF data also contain the orientation.
 */
export async function removeLocation(photo: Blob): Promise<Blob> {
  const keptParts: Blob[] = []
  let keptUntil = 0
  for (const { marker, start, end, content } of await readJpegSegments(photo)) {
    if (marker !== app1Marker || !/^Exif|GPS/.test(new TextDecoder().decode(content))) continue
    keptParts.push(photo.slice(keptUntil, start))
    keptUntil = end
  }
  if (keptParts.length === 0) return photo
  return new Blob([...keptParts, photo.slice(keptUntil)], { type: photo.type })
}
