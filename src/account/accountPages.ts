import { page } from '../core/navigator/page'

/** Who is signed in, the language of the interface, and the way out. */
export const accountSheet = page(
  '/AccountSheet',
  async () => (await import('./settings/AccountSheet')).AccountSheet,
  { kind: 'sheet' },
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

export const registerPage = page(
  '/RegisterWidget',
  async () => (await import('./registration/RegisterWidget')).RegisterWidget,
  { isAnimated: false },
)

export const forgetPage = page(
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
