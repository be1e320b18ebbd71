/*
 * Draws a page with a header above one or more lists of games, in one of two layouts. Without a
 * group id, the topics become tabs in the header and sections in a pager that scrolls sideways;
 * the pager's scroll position is the single source for which tab looks selected. With a group id,
 * a title replaces the tabs and a single list fills the page. The topics and the starting tab are
 * settled once, on the first render, before the effect scrolls the pager there.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { GameCategory } from '../../model/game/gameStates'
import type { ImGroupId } from '../../model/group/ids'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { openGameAvatarPage } from '../../routes/openGameAvatarPage'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { groupGameLogic } from '../GroupGameLogic'
import styles from './GameCenter.module.css'
import { GameMorePage } from './GameMorePage'

interface Props {
  /**
   * An empty id counts as no group and gives the layout with tabs.
   */
  parentGroupId?: ImGroupId
  title?: string
  /**
   * Without a group this picks the tab to start with. In a group it picks the list, and 'script'
   * is used if it is missing.
   */
  category?: GameCategory
}

/** The game catalog: characters and plots on two tabs. For a group, shows only one category. */
export const GameCenter = observer(function GameCenter({ parentGroupId = '', title = '', category }: Props) {
  // The initializer runs on the first render, so later renders neither refresh the topics again
  // nor change startIndex, which would make the effect scroll back.
  const [{ topics, startIndex }] = useState(() => initTopics(category))
  // Kept here rather than in the lists, so closing the banner on one tab closes it on the others
  // too.
  const [isBannerShown, setBannerShown] = useState(true)
  const banner = { isBannerShown, onBannerClosed: () => setBannerShown(false) }
  const pager = useRef<HTMLDivElement>(null)
  const tabs = useRef<HTMLDivElement>(null)

  useEffect(() => {
    const pages = pager.current
    // In a group neither the pager nor the tab bar is rendered. Outside one both are, which is why
    // the tab bar is assumed to exist below.
    if (!pages) return
    // The selected tab has a frame, which fades in and out while the user swipes.
    const updateTabs = () => {
      // Measured in pages: a scrollLeft of 90 in a pager 360 wide gives 0.25.
      const position = pages.scrollLeft / pages.clientWidth
      const bar = tabs.current!
      // Moves an overflowing tab bar in step with the pages. The lower limit of 1 avoids dividing
      // by zero when there is a single tab.
      bar.scrollLeft = (position / Math.max(1, bar.children.length - 1)) * (bar.scrollWidth - bar.clientWidth)
      for (const [index, tab] of [...bar.children].entries()) {
        const distance = Math.min(1, Math.abs(position - index))
        // At position 0.25 the first tab gets 0.75 * 1.4 = 1.05, capped to 1, and the second 0.25
        // * 1.4 = 0.35.
        const frameOpacity = Math.min(1, (1 - distance) * 1.4)
        ;(tab as HTMLElement).style.setProperty('--chosen', `${frameOpacity}`)
        tab.setAttribute('aria-selected', `${Math.round(position) === index}`)
      }
    }
    pages.scrollLeft = startIndex * pages.clientWidth
    // Called directly because no scroll event follows when the pager already stands at the start
    // position, as with index 0.
    updateTabs()
    pages.addEventListener('scroll', updateTabs, { passive: true })
    return () => pages.removeEventListener('scroll', updateTabs)
  }, [startIndex])

  const showPage = (index: number) => {
    const pages = pager.current!
    // Just scrolls. The tabs change through the scroll events this causes, as they do for a swipe.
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
          onTap={() => openGameAvatarPage(AnalyticEvent.avatarGameListClick)}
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

/** Returns the topics with up-to-date titles, and the index of the tab to start with. */
function initTopics(category: GameCategory | undefined) {
  const logic = groupGameLogic()
  logic.refreshGameTopic()
  const topics = logic.topicList
  // The last match wins: if topics 0 and 2 had the category, the result would be 2. No match gives
  // -1, which leaves the logic's current selection in force.
  const requestedIndex = category ? topics.findLastIndex(({ gameCategory }) => gameCategory === category) : -1
  if (requestedIndex >= 0) logic.updateFields({ selectedTopicIndex: requestedIndex })
  return { topics, startIndex: logic.selectedTopicIndex }
}
