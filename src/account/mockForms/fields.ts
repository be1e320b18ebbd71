import type { MockFormField } from './MockForm'

export const emailField: MockFormField = {
  name: 'email',
  label: '邮箱',
  validate: (text) => (text === '' ? '请输入邮箱' : text.includes('@') ? undefined : '请输入有效的邮箱地址'),
}

export const passwordField: MockFormField = {
  name: 'password',
  label: '密码',
  isPassword: true,
  validate: (text) => (text === '' ? '请输入密码' : text.length < 6 ? '密码至少6位' : undefined),
}

export const usernameField: MockFormField = {
  name: 'username',
  label: '用户名',
  validate: (text) => (text === '' ? '请输入用户名' : undefined),
}
