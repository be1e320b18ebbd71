/*
 * Shows the slides of one conversation with buttons to download, share, play and edit them. The
 * page creates one deck and one actions object, and both the list and the actions work on that
 * deck. Loading starts after the first render. From then on the deck's observable state decides
 * between spinner, failure notice and slides, so the page keeps no loading state of its own.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { GroupCreateMessageModel } from '../../model/product/GroupCreateMessageModel'
import type { SvgName } from '../../ui/pictures/SvgName'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { LoadFailure } from '../../ui/widgets/LoadFailure'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { slideDownloadMenu } from '../pages'
import styles from './ChatAiSlidesPptPage.module.css'
import { PcTip } from './PcTip'
import { SlideDeck } from './SlideDeck'
import { SlideDeckActions } from './SlideDeckActions'
import { SlideList } from './SlideList'

type Props = Pick<GroupCreateMessageModel, 'conversation_id' | 'link_url' | 'title' | 'cover'>

export const ChatAiSlidesPptPage = observer(function ChatAiSlidesPptPage(product: Props) {
  const { conversation_id: conversationId = '', link_url: url, title } = product
  // The initializer runs on the first render only, so the deck lives as long as the page. Other
  // props passed later don't replace it or the actions: another conversation needs a new mount.
  const [deck] = useState(() => new SlideDeck(conversationId))
  const [actions] = useState(() => new SlideDeckActions(deck, product))
  // `void` drops the promise, which React would otherwise take for a cleanup function.
  useEffect(() => void deck.load(), [deck])

  // Comes after the hooks, because React needs the same hooks in each render. An empty URL counts
  // as missing too.
  if (!url) {
    return (
      <PageLayout title={title}>
        <p className={styles.empty}>No URL provided</p>
      </PageLayout>
    )
  }
  // While loading, the list and the spinner show together, so that the first slide can prepare its
  // frame. A failure replaces both, and a retry calls `fetch`, which resets `hasFailed` and brings
  // them back. An empty deck counts as loaded, since `[]` is truthy.
  return (
    <PageLayout
      title={title}
      actions={
        <>
          <IconButton
            icon="ic_ppt_download"
            label={S.current.download}
            onTap={(button) =>
              void slideDownloadMenu.open({ top: button.getBoundingClientRect().top, actions })
            }
          />
          <IconButton icon="ic_ppt_share" label={S.current.share} onTap={() => void actions.share()} />
        </>
      }
    >
      <PcTip>
        {!deck.hasFailed && <SlideList deck={deck} />}
        {deck.hasFailed && <LoadFailure onRetry={() => void deck.fetch()} />}
        {!deck.pages && !deck.hasFailed && (
          <div className={styles.empty}>
            <Spinner size={40} />
          </div>
        )}
      </PcTip>
      {deck.pages && (
        <div className={styles.pills}>
          <PillButton icon="ic_play_ppt_icon" label={S.current.playSlides} onTap={() => actions.play()} />
          <PillButton
            icon="ic_edit_ppt_icon"
            label={S.current.advancedEdit}
            onTap={() => void actions.showDesktopLink()}
          />
        </div>
      )}
    </PageLayout>
  )
})

function PageLayout({
  title,
  actions,
  children,
}: {
  title?: string | undefined
  actions?: ReactNode
  children: ReactNode
}) {
  const back = <IconButton icon="ic_ppt_back" label={S.current.back} onTap={() => navigator.pop()} />
  return (
    <div className={styles.page}>
      <ComAppBar
        title={title ?? ''}
        titleFontSize={18}
        titleSpacing={8}
        showLeading={false}
        leading={back}
        actions={actions}
      />
      <div className={styles.content}>{children}</div>
    </div>
  )
}

interface ButtonProps {
  icon: SvgName
  label: string
  onTap: (button: HTMLElement) => void
}

/**
 * Passes on `currentTarget`, which is the button even if the tap hits the icon inside it. The
 * download menu is placed by the top of that element.
 */
function IconButton({ icon, label, onTap }: ButtonProps) {
  return (
    <button
      type="button"
      className={styles.button}
      aria-label={label}
      onClick={(event) => onTap(event.currentTarget)}
    >
      <SvgIcon name={icon} size={24} />
    </button>
  )
}

function PillButton({ icon, label, onTap }: Omit<ButtonProps, 'onTap'> & { onTap: () => void }) {
  return (
    <TapHigh className={styles.pill} onTap={onTap}>
      <SvgIcon name={icon} size={20} />
      {label}
    </TapHigh>
  )
}
