/*
 * Lays out the catalogue in one of two ways. Without a group, each topic has a tab and a section
 * in a sideways pager, and the tabs are styled from how far the pager has scrolled, not from React
 * state. With a group, a heading and a single list take their place. The topics and the first tab
 * are read once when the component mounts; after that the scroll position decides what is shown.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { GameCategory } from '../../model/game/gameStates'
import type { ImGroupId } from '../../model/group/ids'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { openCharacterCreator } from '../../routes/openCharacterCreator'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { groupGameLogic } from '../GroupGameLogic'
import styles from './GameCenter.module.css'
import { GameMorePage } from './GameMorePage'

interface Props {
  /**
   * Left out or empty, there is no group, and the tabs appear.
   */
  parentGroupId?: ImGroupId
  /**
   * Shown in a group; otherwise the tabs stand in its place.
   */
  title?: string
  /**
   * In a group, the list to show, with 'script' as the fallback; otherwise the tab to begin with.
   */
  category?: GameCategory
}

/** The catalogue: characters and plots side by side, or one of them for a group. */
export const GameCenter = observer(function GameCenter({ parentGroupId = '', title = '', category }: Props) {
  // Read once and then kept, so that start stays the same and the effect doesn't throw the user
  // back to the first position on a later render.
  const [{ topics, start }] = useState(() => initTopics(category))
  const [isBannerShown, setBannerShown] = useState(true)
  // The same pair goes to every list, so the banner closes in all of them together.
  const banner = { isBannerShown, onBannerClosed: () => setBannerShown(false) }
  const pager = useRef<HTMLDivElement>(null)
  const tabs = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const pages = pager.current
    if (!pages) return
    // The frame of a tab fades with the way that its page has gone.
    const follow = () => {
      // Counts in pages and may be a fraction: 300 of a width of 400 is 0.75.
      const at = pages.scrollLeft / pages.clientWidth
      const bar = tabs.current!
      // A bar wider than its space scrolls along: with two tabs, halfway between the pages is half
      // of the overflow. With one tab the divisor would be 0 without the limit.
      bar.scrollLeft = (at / Math.max(1, bar.children.length - 1)) * (bar.scrollWidth - bar.clientWidth)
      for (const [index, tab] of [...bar.children].entries()) {
        // The factor keeps the frame full for a little while around its page. At 0.75 the second
        // tab has 0.75 * 1.4 = 1.05, cut to 1, and the first 0.25 * 1.4 = 0.35.
        const nearness = Math.min(1, (1 - Math.min(1, Math.abs(at - index))) * 1.4)
        ;(tab as HTMLElement).style.setProperty('--chosen', `${nearness}`)
        // Rounding switches at the middle, so at 0.75 the second tab is the selected one.
        tab.setAttribute('aria-selected', `${Math.round(at) === index}`)
      }
    }
    pages.scrollLeft = start * pages.clientWidth
    // Setting scrollLeft to the value it already has brings no event, so the tabs need this first
    // call to get their state.
    follow()
    pages.addEventListener('scroll', follow, { passive: true })
    return () => pages.removeEventListener('scroll', follow)
  }, [start])

  const showPage = (index: number) => {
    const pages = pager.current!
    // The tabs aren't touched here; follow updates them while the pager moves.
    pages.scrollTo({ left: index * pages.clientWidth, behavior: 'smooth' })
  }
  return (
    <div className={styles.page}>
      <header className={styles.head}>
        <TapHigh className={styles.tool} onTap={() => navigator.pop()} aria-label={S.current.back}>
          <SvgIcon name="icon_back" size={28} color="#fff" />
        </TapHigh>
        {parentGroupId ? (
          <h1>{title}</h1>
        ) : (
          <div ref={tabs} className={styles.tabs} role="tablist">
            {topics.map((topic, index) => (
              <button key={topic.topic} type="button" role="tab" onClick={() => showPage(index)}>
                {topic.title}
              </button>
            ))}
          </div>
        )}
        <TapHigh
          className={styles.tool}
          onTap={() => openCharacterCreator(AnalyticEvent.avatarGameListClick)}
          aria-label={S.current.createCharacter}
        >
          <SvgIcon name="ic_add_role" size={24} />
        </TapHigh>
      </header>
      {parentGroupId ? (
        <div className={styles.only}>
          <GameMorePage category={category ?? 'script'} parentGroupId={parentGroupId} {...banner} />
        </div>
      ) : (
        <div ref={pager} className={styles.pager}>
          {topics.map(({ topic, gameCategory }) => (
            <section key={topic}>
              <GameMorePage category={gameCategory} parentGroupId="" {...banner} />
            </section>
          ))}
        </div>
      )}
    </div>
  )
})

/** The topics as they are now, and the one to begin with. */
function initTopics(category: GameCategory | undefined) {
  const logic = groupGameLogic()
  // Has to come before topicList is read, so that the refreshed topics are the ones returned.
  logic.refreshGameTopic()
  const topics = logic.topicList
  const wanted = category ? topics.findLastIndex(({ gameCategory }) => gameCategory === category) : -1
  // Without a match the logic keeps its own selection, and that becomes the start.
  if (wanted >= 0) logic.set({ selectedTopicIndex: wanted })
  return { topics, start: logic.selectedTopicIndex }
}
