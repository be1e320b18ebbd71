import { useEffect, useRef, useState } from 'react'
import { localFiles } from '../../../platform/files/localFiles'
import { LoadFailure } from '../../widgets/LoadFailure'
import { Spinner } from '../../widgets/Spinner'
import { PdfFile } from './PdfFile'
import { PdfPages } from './PdfPages'
import styles from './PdfView.module.css'

/** A PDF of this phone, to be read, enlarged and copied from. */
export function PdfView({ path }: { path: string }) {
  const [file, setFile] = useState<PdfFile>()
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setFailed] = useState(false)
  const opened = useRef<PdfFile>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt opens it anew
  useEffect(() => {
    let isWanted = true
    const open = async () => {
      const file = await PdfFile.open(await localFiles.file(path))
      if (!isWanted) return file.close()
      opened.current = file
      setFile(file)
    }
    open().catch((error) => {
      console.warn(`${path} can't be shown:`, error)
      if (isWanted) setFailed(true)
    })
    return () => {
      isWanted = false
      opened.current?.close()
    }
  }, [path, attempt])

  const retry = () => {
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
