import { observer } from 'mobx-react-lite'
import { type FormEvent, useState } from 'react'
import { ask } from '../../core/api/ask'
import { isDone } from '../../core/api/isDone'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { wordsIn } from '../../l10n/failureText'
import { S } from '../../l10n/S'
import { updateUserName } from '../../model/person/ownCalls'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { LineField } from '../../ui/widgets/LineField'
import { MineInfoLogic } from '../../user/MineInfoLogic'
import { mineSetName } from '../pages'
import styles from './MineSetName.module.css'

export const MineSetName = observer(function MineSetName({ name }: { name: string }) {
  const [text, setText] = useState(name)
  const isNew = text !== '' && text !== name

  const save = async (event?: FormEvent) => {
    event?.preventDefault()
    if (!isNew) return
    // Somebody else may have signed in by the time of the answer.
    const own = locator.maybeFind(MineInfoLogic)
    const reply = await LoadingUtil.during(ask(updateUserName, { new_name: text }))
    // The user may have gone back meanwhile; the name is theirs all the same.
    if (isDone(reply)) {
      own?.renamed(text)
      mineSetName.close()
    } else showFailToast(wordsIn(reply.body, 'detail', 'message') ?? S.current.networkConnectionLost)
  }
  return (
    <div className={styles.page}>
      <ComAppBar title="" />
      <form onSubmit={(event) => void save(event)}>
        <h1>{S.current.setName}</h1>
        <LineField
          value={text}
          onChanged={setText}
          autoFocus
          autoComplete="nickname"
          aria-label={S.current.setName}
        />
        <CustomButton type={isNew ? 'primary' : 'disabled'} onPressed={() => void save()}>
          {S.current.ok}
        </CustomButton>
      </form>
    </div>
  )
})
