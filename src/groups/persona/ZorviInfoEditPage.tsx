/*
 * Lets the user pick a picture and type a name for the assistant, and leaves the page once both
 * are stored. The inputs write to a ZorviInfoForm that lives as long as the page, and its
 * observable fields render the preview, the text and the state of the button again. The group
 * itself is only read here, for the current avatar; the form changes it after a successful save.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './ZorviInfoEditPage.module.css'
import { ZorviInfoForm } from './ZorviInfoForm'

/** Edits the assistant's name and avatar in a group. */
export const ZorviInfoEditPage = observer(function ZorviInfoEditPage({ group }: { group: GroupChat }) {
  // The initializer runs once, so the form compares with the name the assistant had when the page
  // opened, even if the group is renamed later.
  const [form] = useState(() => new ZorviInfoForm(group))
  useEffect(() => () => form.revokePreviewUrl(), [form])
  // The page is noted before the wait, because another one may be on top when saving ends. After a
  // failure it stays open with the input intact.
  const save = async () => {
    const page = navigator.top!
    if (await form.save()) navigator.remove(page)
  }
  return (
    <form
      className={styles.page}
      onSubmit={(event) => {
        event.preventDefault()
        // Enter can submit the form while the button is disabled, hence the same check again.
        if (form.hasChanges) void save()
      }}
    >
      <ComAppBar title={S.current.zorviInformation} />
      <button type="button" className={styles.avatar} onClick={() => void form.pickImage()}>
        <span>
          {form.previewUrl ? (
            <img src={form.previewUrl} alt="" />
          ) : (
            <GroupMemberAvatar
              avatarUrl={group.assistantAvatar}
              width={100}
              height={100}
              radius={20}
              isAssistant
            />
          )}
          <SvgIcon className={styles.badge} name="ic_icon_user_edit" size={24} />
        </span>
        {S.current.editAvatar}
      </button>
      <input
        type="text"
        className={styles.field}
        enterKeyHint="done"
        autoComplete="off"
        aria-label={S.current.zorviNickname}
        placeholder={S.current.zorviNickname}
        value={form.nickname}
        onChange={({ target }) => form.setNickname(target.value)}
      />
      <CustomButton
        type={form.hasChanges ? 'primary' : 'disabled'}
        className={styles.ok}
        onPressed={form.hasChanges ? () => void save() : undefined}
      >
        {S.current.ok}
      </CustomButton>
    </form>
  )
})
