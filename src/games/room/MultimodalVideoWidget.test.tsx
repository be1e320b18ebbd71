// @vitest-environment jsdom
import { act, render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { OwnRouteContext } from '../../core/navigator/useOwnRoute'
import { MultimodalVideoLogic } from './MultimodalVideoLogic'
import { MultimodalVideoWidget } from './MultimodalVideoWidget'

// The sheet is opened before the image arrives, so the order of closing has to come from the page
// that each one belongs to, not from the order of opening.
test('closes the sheet first, then the image that appeared behind it, and keeps the game open', () => {
  page('/MainTabPage', () => () => null).openReplacingAll()
  void page('/GroupChatGamePage', () => () => null).open()
  const game = navigator.top
  void page('/PlayerOnlineSheet', () => () => null, { kind: 'sheet' }).open()
  const media = new MultimodalVideoLogic({ onBackgroundImage() {}, onVideoChange() {} })
  render(
    <OwnRouteContext value={game}>
      <MultimodalVideoWidget media={media} />
    </OwnRouteContext>,
  )
  act(() => media.enqueue(['storm.webp']))
  // The image's back handler belongs to the game's page, so with the sheet on top this call
  // removes the sheet and leaves the image current.
  navigator.closeTopOverlay()
  expect([navigator.top, media.current?.url]).toEqual([game, 'storm.webp'])
  // Now the game is on top, so the handler closes the image instead of the game.
  act(() => navigator.closeTopOverlay())
  expect([navigator.top, media.current]).toEqual([game, undefined])
})
