import { S } from '../../../l10n/S'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import type { PictureName } from '../../pictures/PictureName'

/** In the order of their column. */
export const ImageEditMenuEnum = ['brush', 'removeBg', 'textEditing', 'smartEdit', 'splitLayers'] as const
export type ImageEditMenuEnum = (typeof ImageEditMenuEnum)[number]

interface Tool {
  name: string
  icon: PictureName
  /** Told when it is tapped. */
  events: AnalyticEvent[]
}

const { taskDesignEditRemovebg } = AnalyticEvent

export function toolOf(tool: ImageEditMenuEnum): Tool {
  switch (tool) {
    case 'brush':
      return { name: S.current.brush, icon: 'ic_icon_brush', events: [taskDesignEditRemovebg] }
    case 'removeBg':
      return {
        name: S.current.removeBG,
        icon: 'ic_icon_remove_bg',
        events: [AnalyticEvent.taskDesignEdit, taskDesignEditRemovebg],
      }
    case 'textEditing':
      return {
        name: S.current.textEdit,
        icon: 'ic_icon_text_editing',
        events: [AnalyticEvent.taskDesignEditText, taskDesignEditRemovebg],
      }
    case 'smartEdit':
      return {
        name: S.current.smartEdit,
        icon: 'ic_icon_smart_edit',
        events: [AnalyticEvent.taskDesignEditSmarte, taskDesignEditRemovebg],
      }
    case 'splitLayers':
      return {
        name: S.current.splitLayers,
        icon: 'ic_icon_split_layers',
        events: [AnalyticEvent.taskDesignEditSplitLayers, taskDesignEditRemovebg],
      }
  }
}
