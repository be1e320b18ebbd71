/*
 * Two pages, one for the group's name and one for the user's alias, share a single form. Each
 * supplies its texts, avatar, current name and a save action from `GroupChatSetLogic`. The form
 * keeps what is typed in its own state, so the group doesn't change until the save succeeds. It
 * accepts a name that isn't empty and differs from the first one, and closes itself when the save
 * action resolves to true.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { truncateGraphemes } from '../../core/format/truncateGraphemes'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { ClearableTextField } from '../../ui/widgets/ClearableTextField'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { GroupAvatar } from '../sharing/GroupAvatar'
import type { GroupChatSetLogic } from './GroupChatSetLogic'
import styles from './nameEditPages.module.css'

/** Longer than the page takes to slide in, in ms. */
const focusDelay = 300

interface Props {
  logic: GroupChatSetLogic
}

/** Renames the group for all members. */
export const GroupNameEditPage = observer(function GroupNameEditPage({ logic }: Props) {
  // Passes no `maxLength`, so the form doesn't shorten a group name, whereas it cuts an alias to
  // 32 graphemes.
  return (
    <NameEditPage
      title={S.current.groupName}
      heading={S.current.editGroupName}
      description={S.current.otherGroupMembersWillBeNotifiedAfterTheGroupNameIsChanged}
      placeholder={S.current.enterGroupName}
      avatar={<GroupAvatar avatars={logic.group.avatars} size={48} />}
      initialName={logic.group.name}
      onSave={(name) => logic.renameGroup(name)}
    />
  )
})

/** Changes the user's own name in this group. */
export const GroupEditAliasPage = observer(function GroupEditAliasPage({ logic }: Props) {
  // The current member may not be known yet, and the avatar then gets an empty URL.
  const { avatar_url = '' } = logic.group.currentMember ?? {}
  return (
    <NameEditPage
      title={S.current.myAlias}
      heading={S.current.myAliasInGroup}
      description={
        S.current.editingYourAliasOnlyChangesYourNameDisplayedInThisGroupItIsVisibleToAllGroupMembers
      }
      placeholder={S.current.enterYourNickname}
      maxLength={32}
      avatar={<GroupMemberAvatar avatarUrl={avatar_url} width={48} height={48} radius={8} />}
      initialName={logic.myAlias}
      onSave={(alias) => logic.renameGroupNickName(alias)}
    />
  )
})

interface NameEditPageProps {
  title: string
  heading: string
  description: string
  placeholder: string
  avatar: ReactNode
  initialName: string
  maxLength?: number
  /** If it resolves to false, the page stays open and keeps the text. */
  onSave: (name: string) => Promise<boolean>
}

const NameEditPage = observer(function NameEditPage({
  initialName,
  maxLength,
  onSave,
  ...texts
}: NameEditPageProps) {
  // Kept, because another member may change `initialName` meanwhile.
  const [originalName] = useState(initialName)
  // Starts as the current name and is independent of it afterwards, so an update of the group
  // can't overwrite the typing.
  const [name, setName] = useState(initialName)
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => {
    const timer = setTimeout(() => field.current!.focus(), focusDelay)
    // If the page closes within the delay, the timer must not fire, because `field.current` would
    // be null by then.
    return () => clearTimeout(timer)
  }, [])

  const save = async () => {
    // Remembered before the request, so that exactly this page is removed even if another one is
    // on top later.
    const page = navigator.top!
    // Taking the focus away also closes an on-screen keyboard before the request starts.
    field.current!.blur()
    if (await onSave(name)) navigator.remove(page)
  }
  // Compares with the name from when the page opened. Changing 'Trip' to 'Trips' and back to
  // 'Trip' disables the button again.
  const canSave = name !== '' && name !== originalName
  return (
    <form
      className={styles.page}
      onSubmit={(event) => {
        // Without this, the browser would submit the form itself and reload the app.
        event.preventDefault()
        // Pressing Enter gets here without the button, so the condition has to be checked again.
        if (canSave) void save()
      }}
    >
      <ComAppBar title={texts.title} />
      <h2>{texts.heading}</h2>
      <p>{texts.description}</p>
      <div className={styles.field}>
        <ClearableTextField
          ref={field}
          leadingIcon={texts.avatar}
          placeholder={texts.placeholder}
          value={name}
          onChanged={(text) => setName(maxLength ? truncateGraphemes(text, maxLength) : text)}
        />
      </div>
      <CustomButton
        type={canSave ? 'primary' : 'disabled'}
        className={styles.ok}
        onPressed={canSave ? () => void save() : undefined}
      >
        {S.current.ok}
      </CustomButton>
    </form>
  )
})
