/*
 * Opens a local file as a PDF and shows a spinner, the pages, or a failure with a retry button.
 * The effect that opens the PDF also closes it when the component unmounts.
 */
import { useEffect, useRef, useState } from 'react'
import { localFiles } from '../../../platform/files/localFiles'
import { LoadFailure } from '../../widgets/LoadFailure'
import { Spinner } from '../../widgets/Spinner'
import { PdfFile } from './PdfFile'
import { PdfPages } from './PdfPages'
import styles from './PdfView.module.css'

/** Shows a local PDF with pinch zoom and selectable text. */
export function PdfView({ path }: { path: string }) {
  const [file, setFile] = useState<PdfFile>()
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setFailed] = useState(false)
  // The cleanup belongs to a render in which the `file` state was still undefined, so it finds the
  // PDF to close here.
  const openedFile = useRef<PdfFile>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `attempt` triggers a retry
  useEffect(() => {
    let isActive = true
    const open = async () => {
      const file = await PdfFile.open(await localFiles.file(path))
      // The cleanup has already run and couldn't know this PDF, so it's closed here.
      if (!isActive) return file.close()
      openedFile.current = file
      setFile(file)
    }
    open().catch((error) => {
      console.warn(`Failed to open ${path}:`, error)
      if (isActive) setFailed(true)
    })
    return () => {
      isActive = false
      openedFile.current?.close()
    }
  }, [path, attempt])

  const retry = () => {
    // Brings the spinner back, while the changed `attempt` makes the effect open the file again.
    setFailed(false)
    setAttempt(attempt + 1)
  }
  if (file) return <PdfPages file={file} />
  return (
    <div className={styles.waiting}>
      {hasFailed ? <LoadFailure onRetry={retry} /> : <Spinner size={40} />}
    </div>
  )
}
