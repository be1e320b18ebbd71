/*
 * Keeps the teen mode passcode and the flag for its guide in the stored key-value data, with ''
 * and false standing in for values that are missing.
 */
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'

const stored = () => locator.find(StorageService).storage

export const storedTeenMode = {
  setTeenModePassword: (password: string): void => stored().set('teenModePassword', password),

  getTeenModePassword: (): string => stored().text('teenModePassword') ?? '',

  setIsShowTeenModeGuide: (isShown: boolean): void => stored().set('isShowTeenModeGuide', isShown),

  getIsShowTeenModeGuide: (): boolean => stored().flag('isShowTeenModeGuide') ?? false,
}
