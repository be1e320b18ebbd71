import { page } from '../core/navigator/page'

/** The user's own profile, as a tall sheet over the home page. */
export const mineInfoPage = page(
  '/MineInfoPage',
  async () => (await import('./profile/MineInfoPage')).MineInfoPage,
  { kind: 'sheet' },
)

export const setNamePage = page<{ name: string }>(
  '/MineSetName',
  async () => (await import('./profile/MineSetName')).MineSetName,
)

/** Tells what is lost with the account before anything is. */
export const accountDeletePage = page<{ onConfirm: () => void }>(
  '/AccountDeletePage',
  async () => (await import('./profile/AccountDeletePage')).AccountDeletePage,
)

export const signOutDialog = page(
  '/SignOutDialog',
  async () => (await import('./settings/SignOutDialog')).SignOutDialog,
  { kind: 'dialog' },
)

export const mineLanguagePage = page(
  '/MineLanguagePage',
  async () => (await import('./settings/MineLanguagePage')).MineLanguagePage,
)

/** With the address to which a code was mailed. */
export const registerPage = page<{ email?: string }>(
  '/RegisterWidget',
  async () => (await import('./registration/RegisterWidget')).RegisterWidget,
  { isAnimated: false },
)

/** With the address to which a code was mailed. */
export const forgetPage = page<{ email?: string }>(
  '/ForgetPage',
  async () => (await import('./passwordReset/ForgetPage')).ForgetPage,
  { isAnimated: false },
)

// These two have an address of their own; no other page leads to them.

export const authLoginPage = page(
  '/auth-login',
  async () => (await import('./plainForms/AuthLoginPage')).AuthLoginPage,
)

export const authRegisterPage = page(
  '/auth-register',
  async () => (await import('./plainForms/AuthRegisterPage')).AuthRegisterPage,
)

/** Says what teen mode does, and leads to its passcode. */
export const teenModePage = page<{ isTurningOn: boolean }>(
  '/TeenModePage',
  async () => (await import('./teenMode/TeenModePage')).TeenModePage,
)

export const teenModeSetPasswordPage = page<{ isTurningOn: boolean }>(
  '/TeenModeSetPasswordPage',
  async () => (await import('./teenMode/PasscodePage')).PasscodePage,
)
