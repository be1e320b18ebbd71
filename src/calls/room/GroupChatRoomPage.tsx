/*
 * Renders a `VoiceCall` and passes taps back to it. The call holds the state of the connection,
 * members, subtitles and microphone, and the observer components read it while rendering, so
 * changes reach the screen. Kept here is just the index of the member page that is scrolled into
 * view. Minimizing closes the page and leaves the call running, while the exit button hangs up.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../../l10n/S'
import { browserPermissions } from '../../platform/permissions/browserPermissions'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { buildMineBg } from '../../ui/widgets/boxes/buildMineBg'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { AnimatedPageIndicator } from '../../ui/widgets/motion/AnimatedPageIndicator'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { paginateMembers } from '../call/CallMembers'
import type { VoiceCall } from '../call/VoiceCall'
import { callPage } from '../pages'
import styles from './GroupChatRoomPage.module.css'
import { SubtitlePanel } from './SubtitlePanel'
import { UserItemAvatar } from './UserItemAvatar'

/** The page of a call: members, subtitles and controls. */
export const GroupChatRoomPage = observer(function GroupChatRoomPage({ call }: { call: VoiceCall }) {
  // The status paragraph stays in place even when it's empty, because screen readers announce
  // changes inside a live region that already exists. Members replace the connecting picture once
  // they are loaded and the state is no longer 'joining'; one of the two isn't enough.
  return buildMineBg(
    <div className={styles.page}>
      <ComAppBar
        title={call.origin.group.name}
        showLeading={false}
        leading={<MinimizeButton call={call} />}
        actions={<SubtitleButton call={call} />}
      />
      <p className={styles.connectionStatus} role="status">
        {!call.isConnected && (
          <>
            <Spinner size={14} />
            {S.current.networkConnectionLost}
          </>
        )}
      </p>
      {call.areMembersLoaded && call.state !== 'joining' ? (
        <MemberPages call={call} />
      ) : (
        <img
          className={styles.connecting}
          src={svgUrl('single_voice_connecting_animation')}
          alt={S.current.joining}
        />
      )}
      {call.areSubtitlesShown && <SubtitlePanel subtitles={call.subtitles} />}
      <CallControls call={call} />
    </div>,
  )
})

/** Closes the page, but not the call. The floating button leads back to it. */
function minimize(call: VoiceCall): void {
  // Unless the call is 'in', a tap does nothing and the page stays open.
  if (call.state !== 'in') return
  callPage.close()
  // Outside the app, only a notification leads back to the call.
  void browserPermissions.request('notification')
}

/**
 * Needs no observer, because `call.state` is read on a tap and not while rendering.
 */
const MinimizeButton = ({ call }: { call: VoiceCall }) => (
  <TapHigh className={styles.tool} aria-label={S.current.hide} onTap={() => minimize(call)}>
    <SvgIcon name="icon_scale" size={24} />
  </TapHigh>
)

const SubtitleButton = observer(function SubtitleButton({ call }: { call: VoiceCall }) {
  // The same flag shows `SubtitlePanel` and goes into the paging of the members.
  return (
    <TapHigh
      className={styles.tool}
      aria-label={S.current.transcribing}
      aria-pressed={call.areSubtitlesShown}
      onTap={() => call.toggleSubtitles()}
    >
      <SvgIcon name={call.areSubtitlesShown ? 'ic_danum_select' : 'ic_danum_unselect'} size={24} />
    </TapHigh>
  )
})

const MemberPages = observer(function MemberPages({ call }: { call: VoiceCall }) {
  // Follows the scroll position, rounded to the nearest page: 200 in a view 360 pixels wide is
  // 0.56, so index 1, the second page.
  const [currentPage, setCurrentPage] = useState(0)
  // Each page must have at least one member, because the first one's id is the key of the page.
  // Toggling the subtitles splits the members anew.
  const pages = paginateMembers(call.members.sortedMembers, call.areSubtitlesShown)
  return (
    <>
      <div
        className={styles.pages}
        onScroll={({ currentTarget: view }) => setCurrentPage(Math.round(view.scrollLeft / view.clientWidth))}
      >
        {pages.map((members) => (
          <ul key={members[0]!.rtcUserId} className={styles.members}>
            {members.map((member) => (
              <CommonErrorWidget key={member.rtcUserId} resetKey={member}>
                <UserItemAvatar member={member} />
              </CommonErrorWidget>
            ))}
          </ul>
        ))}
      </div>
      {pages.length > 1 && <AnimatedPageIndicator currentIndex={currentPage} count={pages.length} />}
    </>
  )
})

const CallControls = observer(function CallControls({ call }: { call: VoiceCall }) {
  // Neither action is awaited. The microphone icon changes when `isMuted` does, not with the tap
  // itself.
  return (
    <div className={styles.controls} data-docked>
      <TapHigh
        aria-label={S.current.voice}
        aria-pressed={!call.isMuted}
        onTap={() => void call.toggleMicrophone()}
      >
        <SvgIcon name={call.isMuted ? 'Icon_mic_off' : 'icon_mic_on'} size={64} />
      </TapHigh>
      <TapHigh aria-label={S.current.leave} onTap={() => void call.hangUp()}>
        <SvgIcon name="icon_exit" size={64} />
      </TapHigh>
    </div>
  )
})
