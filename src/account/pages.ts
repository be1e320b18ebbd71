import { page } from '../core/navigator/page'

/** The user's own profile, as a tall sheet above the home page. */
export const ownProfilePage = page(
  '/MineInfoPage',
  async () => (await import('./profile/MineInfoPage')).MineInfoPage,
  { kind: 'sheet' },
)

export const editUsernamePage = page<{ name: string }>(
  '/MineSetName',
  async () => (await import('./profile/MineSetName')).MineSetName,
)

/** Explains what is lost with the account, before `onConfirm` deletes it. */
export const deleteAccountPage = page<{ onConfirm: () => void }>(
  '/AccountDeletePage',
  async () => (await import('./profile/AccountDeletePage')).AccountDeletePage,
)

export const signOutDialog = page(
  '/SignOutDialog',
  async () => (await import('./settings/SignOutDialog')).SignOutDialog,
  { kind: 'dialog' },
)

export const languageSettingsPage = page(
  '/MineLanguagePage',
  async () => (await import('./settings/MineLanguagePage')).MineLanguagePage,
)

/** `email` is the address that a code has already been sent to. */
export const registerPage = page<{ email?: string }>(
  '/RegisterWidget',
  async () => (await import('./registration/RegisterWidget')).RegisterWidget,
  { isAnimated: false },
)

/** `email` is the address that a code has already been sent to. */
export const forgotPasswordPage = page<{ email?: string }>(
  '/ForgetPage',
  async () => (await import('./passwordReset/ForgetPage')).ForgetPage,
  { isAnimated: false },
)

// Two bare forms that only validate their fields, and sign nobody in. They open by URL, which is also their name.

export const mockSignInPage = page(
  '/auth-login',
  async () => (await import('./mockForms/AuthLoginPage')).AuthLoginPage,
)

export const mockSignUpPage = page(
  '/auth-register',
  async () => (await import('./mockForms/AuthRegisterPage')).AuthRegisterPage,
)

/** Explains teen mode, and leads to the passcode page. */
export const teenModePage = page<{ isTurningOn: boolean }>(
  '/TeenModePage',
  async () => (await import('./teenMode/TeenModePage')).TeenModePage,
)

export const teenModePasscodePage = page<{ isTurningOn: boolean }>(
  '/TeenModeSetPasswordPage',
  async () => (await import('./teenMode/TeenModePasscodePage')).TeenModePasscodePage,
)
