import { useEffect, useState } from 'react'

/** Shows a photo that hasn't been saved yet. */
export function PhotoFilePreview({ photo, className }: { photo: File; className?: string | undefined }) {
  const [url, setUrl] = useState('')
  useEffect(() => {
    const url = URL.createObjectURL(photo)
    setUrl(url)
    return () => URL.revokeObjectURL(url)
  }, [photo])
  return url && <img className={className} src={url} alt="" />
}
