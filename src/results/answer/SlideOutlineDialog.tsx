/*
 * Wraps the expanded outline for the dialog and passes the data on unparsed.
 */
import { JsonPPtLay } from './JsonPPtLay'
import styles from './JsonPPtLay.module.css'

export const SlideOutlineDialog = ({ data }: { data: unknown }) => (
  <div className={styles.dialog}>
    <JsonPPtLay data={data} isExpanded />
  </div>
)
