// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from '../core/feedback/SnackBar'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { S } from '../l10n/S'
import { getGroupInfoByShareCode, joinGameGroup, joinGroupByShareCode } from '../model/group/memberEndpoints'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { JoinGroupLogic } from './joining/JoinGroupLogic'
import { openInvitedGroup } from './openInvitedGroup'

/**
 * The mocked `show` displays nothing, and its last call tells which toast the user would have
 * seen.
 */
const showSnackBar = vi.spyOn(snackBar, 'show').mockReturnValue()
beforeEach(async () => {
  await S.load('en')
  signInTestUser('ana')
  showSnackBar.mockClear()
  locator.delete(TeenModeLogic)
  // Leaves one entry in the stack, so that the tests can tell an open dialog by a length above 1.
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
})
const invitation = { kind: 'ordinaryShare', code: 'c' } as const

// A plain reply and a 410 with the code `missing` both end at the same dialog, so the body decides
// there and not the status. In the last row no `onNoResponse` is passed, so the failure ends in a
// toast.
test.each([
  [{ success: true, group_name: 'Picnic' }, '/JoinGroupDialog', undefined],
  [{ success: true, group_name: 'Heist', game_is_teen_mode: true }, '/TeenModeDialog', undefined],
  [{ success: false, code: 'missing' }, '/GroupDisbandedDialog', undefined],
  [new ErrorResponse(410, { code: 'missing' }), '/GroupDisbandedDialog', undefined],
  [new ErrorResponse(404, { detail: 'Ask for a new one.' }), '/Home', 'Ask for a new one.'],
  [new ErrorResponse(), '/Home', expect.stringMatching(/network/i)],
])('an invitation code with response %j opens %s', async (response, route, message) => {
  fakeBackend([getGroupInfoByShareCode, () => response])
  // Teen mode is on for each row, yet only the group with `game_is_teen_mode` is blocked; Picnic
  // still gets its join dialog.
  locator.put(TeenModeLogic, () => new TeenModeLogic()).setIsOpenTeenMode(true, '1234')
  // Not awaited, because with the join dialog open the promise stays pending until that dialog
  // closes.
  void openInvitedGroup(invitation)
  await vi.waitFor(() =>
    expect([navigator.top?.name, showSnackBar.mock.lastCall?.[0].text]).toEqual([route, message]),
  )
})

test.each([
  [undefined, 'game_code'],
  [true, 'games_code'],
])('looks up a game code with isScanned %s as %s', async (isScanned, code_type) => {
  // A failing lookup ends the call after its toast, so the request list holds just this one entry.
  const requests = fakeBackend([getGroupInfoByShareCode, () => new ErrorResponse()])
  await openInvitedGroup({ kind: 'gameShare', code: 'c', isScanned })
  expect(requests).toEqual([[getGroupInfoByShareCode.path, { code: 'c', code_type }]])
})

test.each([
  ['ordinaryShare', true],
  ['gameShare', false],
] as const)(
  'if joining with a %s code fails, the dialog stays open for a retry: %s',
  async (kind, canRetry) => {
    const refuse = () => new ErrorResponse(409, { detail: `No room in ${kind}` })
    fakeBackend([joinGroupByShareCode, refuse], [joinGameGroup, refuse])
    // Pushed by hand because the logic is created here directly, without `openInvitedGroup`
    // opening its dialog.
    void navigator.push({ name: '/JoinGroupDialog', kind: 'dialog', render: () => null })
    const logic = new JoinGroupLogic({ kind, code: 'c' }, {})
    const joinAttempt = logic.join()
    // Checked before awaiting: the flag has to be set synchronously, or a second tap could start
    // another attempt.
    expect(logic.isJoining).toBe(true)
    await joinAttempt
    // With the dialog still open the stack holds 2 entries, and 1 after it was removed.
    expect([logic.isJoining, navigator.stack.length > 1]).toEqual([false, canRetry])
    expect(showSnackBar.mock.lastCall?.[0].text).toBe(`No room in ${kind}`)
  },
)
