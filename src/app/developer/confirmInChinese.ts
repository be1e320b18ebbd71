import { askToConfirm } from '../../ui/dialogs/askToConfirm'

/** The developer pages are only available in Chinese. */
export const confirmInChinese = (title: string, content: string): Promise<boolean> =>
  askToConfirm({ title, content, cancelText: '取消', confirmText: '确定' })
