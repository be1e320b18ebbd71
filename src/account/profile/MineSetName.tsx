/*
 * Lets the user edit their name, starting from the current one. The draft lives in local state
 * until it is saved through `MineInfoLogic`. The page closes only if that call yields a truthy
 * result; otherwise it stays open with the draft intact.
 */
import { observer } from 'mobx-react-lite'
import { type FormEvent, useState } from 'react'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { ClearableTextField } from '../../ui/widgets/ClearableTextField'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import styles from './MineSetName.module.css'

export const MineSetName = observer(function MineSetName({ name }: { name: string }) {
  const [text, setText] = useState(name)
  // Compared without trimming: with the name 'Ann', the text 'Ann ' counts as a change, while
  // 'Ann' and an empty text don't.
  const hasChanged = text !== '' && text !== name

  // The form's submit passes an event, the button passes none.
  const save = async (event?: FormEvent) => {
    // Without this, the browser would submit the form itself and reload the app.
    event?.preventDefault()
    // Needed besides the disabled look of the button, because submitting the form also leads here.
    if (!hasChanged) return
    // Remembered before the wait, because another page may be on top once the request ends.
    // Removing this exact entry can't close the wrong page.
    const page = navigator.top!
    if (await LoadingUtil.showWhile(locator.find(MineInfoLogic).changeUsername(text))) navigator.remove(page)
  }
  return (
    <div className={styles.page}>
      <ComAppBar title="" />
      <form onSubmit={(event) => void save(event)}>
        <h1>{S.current.setName}</h1>
        <ClearableTextField
          value={text}
          onChanged={setText}
          autoFocus
          autoComplete="nickname"
          aria-label={S.current.setName}
        />
        <CustomButton type={hasChanged ? 'primary' : 'disabled'} onPressed={() => void save()}>
          {S.current.ok}
        </CustomButton>
      </form>
    </div>
  )
})
