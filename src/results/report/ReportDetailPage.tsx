/*
 * Shows a report below a bar with buttons for going back and sharing. The page creates the logic
 * and starts the request after the first render; until the response is there, the header makes do
 * with the title and images from the card and its message. Scrolling feeds both the bar's fade
 * value and the saved reading position, while the text part follows the state of the request by
 * itself.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { ReportProps } from '../../routes/pages'
import { ShareChatBottomSheet } from '../../routes/ShareChatBottomSheet'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { RotatingLoadingImage } from '../../ui/widgets/images/RotatingLoadingImage'
import { LoadFailure } from '../../ui/widgets/LoadFailure'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { jsonBlockLayout } from '../jsonBlockLayout'
import { SearchChatItemWidget } from '../SearchChatItemWidget'
import { createReportShareMessage } from './createReportShareMessage'
import { ReportDetailLogic } from './ReportDetailLogic'
import styles from './ReportDetailPage.module.css'
import { ReportHorizontalMediaBrowseWidget } from './ReportHorizontalMediaBrowseWidget'
import { useScrollAnchoringOnResize } from './useScrollAnchoringOnResize'
import { useScrollRestoration } from './useScrollRestoration'
import { useStretchyHeader } from './useStretchyHeader'

export const ReportDetailPage = observer(function ReportDetailPage(props: ReportProps) {
  const { message, product } = props
  // Created once for the lifetime of the page, so a later change of `conversation_id` would not be
  // noticed.
  const [logic] = useState(() => new ReportDetailLogic(product.conversation_id))
  const bar = useRef<HTMLDivElement>(null)
  useEffect(() => void logic.fetchReportDetail(), [logic])

  const scrollerRef = useStretchyHeader()
  // Both hooks below take the parent of this element as the scrolling one, so it must remain a
  // direct child of the scrolling `div`.
  const text = useRef<HTMLDivElement>(null)
  const saveScrollPosition = useScrollRestoration(props, text)
  useScrollAnchoringOnResize(text)
  const { report } = logic
  // Runs for each scroll event, so it writes to a ref and a CSS variable rather than to state,
  // which would render the page again. `--way` grows from 0 to 1 while the header scrolls out:
  // with a header 400 px high, a `scrollTop` of 100 gives 0.25, and 400 or more gives 1.
  const handleScroll = ({ currentTarget: { scrollTop, firstElementChild: header } }: React.UIEvent) => {
    saveScrollPosition(scrollTop)
    bar.current!.style.setProperty('--way', String(Math.min(1, scrollTop / header!.clientHeight)))
  }
  return (
    <div className={styles.page}>
      <div ref={bar} className={styles.bar}>
        <ComAppBar
          height={60}
          showLeading={false}
          titleWidget={<span />}
          leading={
            <TapHigh className={styles.button} aria-label={S.current.back} onTap={() => navigator.pop()}>
              <SvgIcon name="news_back" size={24} />
            </TapHigh>
          }
          actions={
            <TapHigh
              className={styles.button}
              aria-label={S.current.share}
              onTap={() => ShareChatBottomSheet.show(createReportShareMessage(message, product))}
            >
              <SvgIcon name="icon_news_share" size={20} />
            </TapHigh>
          }
        />
      </div>
      <div ref={scrollerRef} className={styles.scroll} onScroll={handleScroll}>
        <ReportHorizontalMediaBrowseWidget
          cover={product.cover ?? ''}
          images={report?.imgs_url ?? message.payload?.imgs_url ?? []}
          title={report?.title ?? product.title ?? ''}
        />
        <div ref={text} className={styles.text}>
          <ReportText logic={logic} />
        </div>
      </div>
    </div>
  )
})

/**
 * Reads `isLoading` and `hasFailed` here and not in the page, so that a change of these flags
 * renders only this part.
 */
const ReportText = observer(function ReportText({ logic }: { logic: ReportDetailLogic }) {
  const { report, isLoading, hasFailed } = logic
  if (isLoading) {
    return (
      <div className={styles.loading}>
        <RotatingLoadingImage name="icon_load" size={50} />
      </div>
    )
  }
  // A retry resets `hasFailed` and sets `isLoading`, so the loading image takes the place of this
  // view at once.
  if (hasFailed) return <LoadFailure onRetry={() => void logic.fetchReportDetail()} />
  // Before the first request has started, neither flag is set and there is no report, so nothing
  // is shown.
  return report?.content ? (
    <SearchChatItemWidget text={report.content} fontSize={16} layoutType={jsonBlockLayout.slideOutline} />
  ) : null
})
