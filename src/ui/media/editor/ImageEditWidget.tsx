import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { AnalyticsManager } from '../../../core/AnalyticsManager'
import { Global } from '../../../core/environment/Global'
import { navigator } from '../../../core/navigator/Navigator'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import { CommonShareToPcWidget } from '../../dialogs/CommonShareToPcWidget'
import { type MessageToPcEnum, messageType } from '../../dialogs/MessageToPcEnum'
import { CommonIconWidget } from '../../widgets/images/CommonIconWidget'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { SvgIcon } from '../../widgets/SvgIcon'
import { GestureImageWidget } from './GestureImageWidget'
import { ImageEditMenuEnum, imageEditToolDetails } from './ImageEditMenuEnum'
import styles from './ImageEditWidget.module.css'

interface Props {
  item: ImageItem
  /** The kind of content that the user can continue with on the desktop. */
  kind: MessageToPcEnum
}

/** An image with editing tools. On the phone, each of them only offers to continue on the desktop. */
export const ImageEditWidget = observer(function ImageEditWidget({ item, kind }: Props) {
  const [current, setCurrent] = useState<ImageEditMenuEnum>()

  const selectTool = async (tool: ImageEditMenuEnum) => {
    for (const event of imageEditToolDetails(tool).analyticsEvents)
      locator.find(AnalyticsManager).event(event)
    if (tool === current) return setCurrent(undefined)
    setCurrent(tool)
    const link = `${Global.globalBaseUrl}/?templateurl=${item.url}&redirectType=pcGuide&${messageType(kind)}`
    await CommonShareToPcWidget.show({
      link,
      shareText: link,
      title: S.current.continueOnDesktop,
      content: S.current.yourWorkIsSavedUnlockAdvancedFeaturesOnTheDesktop,
      kind: 'design',
    })
    setCurrent(undefined)
  }

  return (
    <div className={styles.page}>
      <GestureImageWidget item={item} tool={current} />
      <header className={styles.bar}>
        <CommonIconWidget icon="ic_mine_close" label={S.current.close} onTap={() => navigator.pop()} />
        {/* Does nothing, because editing happens on the desktop. */}
        <button type="button" className={styles.save}>
          {S.current.save}
        </button>
      </header>
      <div className={styles.tools}>
        {ImageEditMenuEnum.map((tool) => (
          <ImageEditMenuItemWidget key={tool} tool={tool} current={current} onTap={() => selectTool(tool)} />
        ))}
      </div>
    </div>
  )
})

interface ItemProps {
  tool: ImageEditMenuEnum
  current: ImageEditMenuEnum | undefined
  onTap: () => void
}

const ImageEditMenuItemWidget = observer(function ImageEditMenuItemWidget({
  tool,
  current,
  onTap,
}: ItemProps) {
  const { name, icon } = imageEditToolDetails(tool)
  const color = tool === current ? '#00d4fd' : '#fff'
  return (
    <button type="button" className={styles.tool} style={{ color }} onClick={onTap}>
      <SvgIcon name={icon} size={24} color={color} />
      {name}
    </button>
  )
})
