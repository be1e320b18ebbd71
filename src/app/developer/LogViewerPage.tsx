/*
 * Shows the in-app log with a search field and a button that empties it. The entries are filtered
 * anew at each render from `inAppLogUtil.logs` and the typed text, and then go to the list, or to
 * an empty state that tells a search without matches from a log without entries.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { inAppLogUtil, type LogEntry } from '../../core/inAppLogUtil'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './LogViewerPage.module.css'

/** The app's log since it was started, newest entries first. */
export const LogViewerPage = observer(function LogViewerPage() {
  const [text, setText] = useState('')
  // Only the search uses the trimmed text; the field keeps the spaces as typed.
  const query = text.trim()
  // Ignores case. An empty query is contained in every message, so all entries remain.
  const matchingEntries = inAppLogUtil.logs.filter(({ message }) =>
    message.toLowerCase().includes(query.toLowerCase()),
  )
  // Clears the whole log, even while a search shows only part of it.
  const clearButton = (
    <button
      type="button"
      className={styles.tool}
      aria-label="清空日志"
      onClick={() => inAppLogUtil.clearLogs()}
    >
      <SvgIcon name="delete_red" size={22} color="#000" />
    </button>
  )
  return (
    <div className={styles.page}>
      <ComAppBar
        title="应用日志"
        backgroundColor="#fff"
        leadingColor="#000"
        textColor="#000"
        actions={clearButton}
      />
      <label className={styles.search}>
        <SvgIcon name="search" size={20} color="#888" />
        <input
          type="text"
          placeholder="搜索日志..."
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        {query && (
          <button type="button" className={styles.tool} aria-label="清空搜索" onClick={() => setText('')}>
            <SvgIcon name="closed" size={18} color="#888" />
          </button>
        )}
      </label>
      {matchingEntries.length > 0 ? (
        <LogEntryList entries={matchingEntries} />
      ) : (
        <EmptyState isSearch={query !== ''} />
      )}
    </div>
  )
})

/**
 * `toReversed` returns a copy, so the order of the array passed in stays as it was. With three
 * entries the newest has key 3 - 0 = 3; after a fourth arrives it moves to index 1 and keeps key 4
 * - 1 = 3.
 */
const LogEntryList = ({ entries }: { entries: readonly LogEntry[] }) => (
  <ul className={styles.entries}>
    {entries.toReversed().map((entry, index) => (
      // Counting from the oldest entry keeps the keys stable when new entries arrive.
      // biome-ignore lint/suspicious/noArrayIndexKey: entries have no id, and two can be identical
      <li key={entries.length - index} className={styles[entry.level]}>
        {entry.message}
        <small>
          {formatTimestamp(entry.time)} - {entry.level}
        </small>
      </li>
    ))}
  </ul>
)

const EmptyState = ({ isSearch }: { isSearch: boolean }) => (
  <div className={styles.empty}>
    <SvgIcon name={isSearch ? 'search' : 'icon_txt'} size={64} color="#bbb" />
    <p>{isSearch ? '未找到匹配的日志' : '暂无日志'}</p>
    {isSearch && <small>尝试使用其他关键词搜索</small>}
  </div>
)

/** Local time, as in "2030-01-31 09:05:00.120". */
export function formatTimestamp(time: Date): string {
  // `toISOString` prints UTC, so the time is first shifted by the zone's offset. At UTC+8 the
  // offset is -480 minutes, which adds eight hours: 01:05 UTC is printed as 09:05. The slice then
  // drops the "Z", which would be wrong for local time.
  const local = new Date(time.getTime() - time.getTimezoneOffset() * 60_000)
  return local.toISOString().slice(0, -1).replace('T', ' ')
}
