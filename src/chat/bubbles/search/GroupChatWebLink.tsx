/*
 * Shows a chip with the icons of up to three sources and the count of all of them; a tap opens a
 * sheet with the full list. The payload's links pass through `sourceOf` first, and chip and sheet
 * work from the same resulting array. A message without links gets no chip.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../../core/navigator/Navigator'
import type { GroupWebLinkModel } from '../../../model/message/GroupChatPlayloadModel'
import { type Source, SourcesDialog } from '../../../ui/dialogs/SourcesDialog'
import { picture } from '../../../ui/pictures/picture'
import { UrlImage } from '../../../ui/widgets/images/UrlImage'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import type { BodyProps } from '../frame/BodyProps'
import styles from './GroupChatWebLink.module.css'

/** Under an answer, the pages it rests on. */
export const GroupChatWebLink = observer(function GroupChatWebLink({ message }: BodyProps) {
  const sources = (message.payload?.web_links ?? []).map(sourceOf)
  if (sources.length === 0) return null
  const open = () =>
    void navigator.push({
      name: '/SourcesDialog',
      kind: 'sheet',
      render: () => <SourcesDialog sources={sources} />,
    })
  return (
    <TapHigh className={styles.chip} onTap={open}>
      <span className={styles.icons}>
        {sources.slice(0, 3).map(({ icon }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: one site may be named twice
          <span key={index}>
            <UrlImage
              url={icon}
              width={16}
              height={16}
              radius={8}
              errorWidget={<img src={picture('ic_defult_icon')} alt="" />}
            />
          </span>
        ))}
      </span>
      {sources.length} Sources
    </TapHigh>
  )
})

/** Every site has its sign at the same place. */
export function sourceOf({ title = '', url = '' }: GroupWebLinkModel): Source {
  const [scheme, rest = ''] = url.split('//')
  const host = rest.split('/')[0]
  // An address without '//' yields no host, and is then used unchanged as the icon's address.
  return { title, url, icon: host ? `${scheme}//${host}/favicon.ico` : url }
}
