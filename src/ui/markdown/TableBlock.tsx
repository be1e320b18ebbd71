import type { Tokens } from 'marked'
import { Inline } from './Inline'
import styles from './Markdown.module.css'

interface Props {
  table: Tokens.Table
  dir: 'auto' | undefined
}

/** Table that scrolls sideways if it's wider than the page. */
export function TableBlock({ table: { header, rows }, dir }: Props) {
  return (
    <div className={styles.table}>
      <div dir={dir}>
        <table>
          <thead>
            <Row cells={header} />
          </thead>
          <tbody>
            {rows.map((cells, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
              <Row key={index} cells={cells} />
            ))}
          </tbody>
        </table>
      </div>
    </div>
  )
}

function Row({ cells }: { cells: readonly Tokens.TableCell[] }) {
  return (
    <tr>
      {cells.map(({ tokens, align, header }, index) => {
        const Cell = header ? 'th' : 'td'
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: a text grows only at its end
          <Cell key={index} align={align ?? undefined}>
            <div>
              <Inline tokens={tokens} />
            </div>
          </Cell>
        )
      })}
    </tr>
  )
}
