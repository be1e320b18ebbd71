/*
 * Lets the user edit either the group's name or their own alias, through two thin pages around the
 * common `NamePage`. The pages choose the wording, picture, starting text and which method of the
 * settings logic saves it. `NamePage` holds the typed text and enables its button once that text
 * is neither empty nor the same as at the start. Saving waits for the logic's answer, and the page
 * goes away only if that is true.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { firstLetters } from '../../core/format/letters'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { GroupMemberAvatar } from '../../ui/widgets/images/GroupMemberAvatar'
import { LineField } from '../../ui/widgets/LineField'
import { GroupAvatar } from '../sharing/GroupAvatar'
import type { GroupChatSetLogic } from './GroupChatSetLogic'
import styles from './names.module.css'

interface Props {
  logic: GroupChatSetLogic
}

/** Renames the group for everybody. */
export const GroupNameEditPage = observer(function GroupNameEditPage({ logic }: Props) {
  // Without `mostLetters`, `NamePage` takes the group's name at any length. The alias below is
  // limited to 32.
  return (
    <NamePage
      title={S.current.groupName}
      heading={S.current.editGroupName}
      explanation={S.current.otherGroupMembersWillBeNotifiedAfterTheGroupNameIsChanged}
      hint={S.current.enterGroupName}
      picture={<GroupAvatar avatars={logic.group.avatars} size={48} />}
      initial={logic.group.name}
      onSave={(name) => logic.renameGroup(name)}
    />
  )
})

/** What the user is called in this group. */
export const GroupEditAliasPage = observer(function GroupEditAliasPage({ logic }: Props) {
  // Falls back to an empty URL while the current member is unknown or has no picture.
  const { avatar_url = '' } = logic.group.currentMember ?? {}
  return (
    <NamePage
      title={S.current.myAlias}
      heading={S.current.myAliasInGroup}
      explanation={
        S.current.editingYourAliasOnlyChangesYourNameDisplayedInThisGroupItIsVisibleToAllGroupMembers
      }
      hint={S.current.enterYourNickname}
      mostLetters={32}
      picture={<GroupMemberAvatar avatarUrl={avatar_url} width={48} height={48} radius={8} />}
      initial={logic.myAlias}
      onSave={(alias) => logic.renameGroupNickName(alias)}
    />
  )
})

interface NamePageProps {
  title: string
  heading: string
  explanation: string
  hint: string
  picture: ReactNode
  initial: string
  mostLetters?: number
  /** False when it failed: the page stays, with what was typed. */
  onSave: (name: string) => Promise<boolean>
}

const NamePage = observer(function NamePage({ initial, mostLetters, onSave, ...texts }: NamePageProps) {
  // Somebody else may change it meanwhile; that is no reason to lose what was typed.
  const [start] = useState(initial)
  // Only the first render reads `initial`, and from then on the text changes through typing alone.
  const [name, setName] = useState(initial)
  const field = useRef<HTMLInputElement>(null)
  // The empty dependency list makes this run once after mounting, so later renders don't pull the
  // focus back into the field.
  useEffect(() => {
    const timer = setTimeout(() => field.current!.focus(), 300)
    // Leaving the page early cancels the timer, which would otherwise call `focus` on a field that
    // is gone.
    return () => clearTimeout(timer)
  }, [])

  const save = async () => {
    // The top page is noted while it is still this one, because the order may change during the
    // request.
    const page = navigator.top!
    field.current!.blur()
    // When the answer is false, the page and its text stay, and the user can press the button
    // again.
    if (await onSave(name)) navigator.remove(page)
  }
  // Going back to the starting text makes this false again, so an unchanged name isn't sent.
  const isReady = name !== '' && name !== start
  return (
    <form
      className={styles.page}
      onSubmit={(event) => {
        // Keeps the browser from submitting the form natively, which would load the page anew and
        // lose the app's state.
        event.preventDefault()
        // Enter submits the form even while the button is disabled, so this repeats the button's
        // condition.
        if (isReady) void save()
      }}
    >
      <ComAppBar title={texts.title} />
      <h2>{texts.heading}</h2>
      <p>{texts.explanation}</p>
      <div className={styles.field}>
        <LineField
          ref={field}
          picture={texts.picture}
          placeholder={texts.hint}
          value={name}
          onChanged={(text) => setName(mostLetters ? firstLetters(text, mostLetters) : text)}
        />
      </div>
      <CustomButton
        type={isReady ? 'primary' : 'disabled'}
        className={styles.ok}
        onPressed={isReady ? () => void save() : undefined}
      >
        {S.current.ok}
      </CustomButton>
    </form>
  )
})
