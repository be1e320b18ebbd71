import { S } from '../../../l10n/S'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import type { SvgName } from '../../pictures/SvgName'

/** In display order. */
export const ImageEditMenuEnum = ['brush', 'removeBg', 'textEditing', 'smartEdit', 'splitLayers'] as const
export type ImageEditMenuEnum = (typeof ImageEditMenuEnum)[number]

interface Tool {
  name: string
  icon: SvgName
  /** Logged when the tool is tapped. */
  analyticsEvents: AnalyticEvent[]
}

const { taskDesignEditRemovebg } = AnalyticEvent

export function imageEditToolDetails(tool: ImageEditMenuEnum): Tool {
  switch (tool) {
    case 'brush':
      return { name: S.current.brush, icon: 'ic_icon_brush', analyticsEvents: [taskDesignEditRemovebg] }
    case 'removeBg':
      return {
        name: S.current.removeBG,
        icon: 'ic_icon_remove_bg',
        analyticsEvents: [AnalyticEvent.taskDesignEdit, taskDesignEditRemovebg],
      }
    case 'textEditing':
      return {
        name: S.current.textEdit,
        icon: 'ic_icon_text_editing',
        analyticsEvents: [AnalyticEvent.taskDesignEditText, taskDesignEditRemovebg],
      }
    case 'smartEdit':
      return {
        name: S.current.smartEdit,
        icon: 'ic_icon_smart_edit',
        analyticsEvents: [AnalyticEvent.taskDesignEditSmarte, taskDesignEditRemovebg],
      }
    case 'splitLayers':
      return {
        name: S.current.splitLayers,
        icon: 'ic_icon_split_layers',
        analyticsEvents: [AnalyticEvent.taskDesignEditSplitLayers, taskDesignEditRemovebg],
      }
  }
}
