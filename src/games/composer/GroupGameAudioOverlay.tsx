import { observer } from 'mobx-react-lite'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { PictureName } from '../../ui/pictures/PictureName'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { Spinner } from '../../ui/widgets/Spinner'
import { fadeOut } from '../fadeOut'
import styles from './GroupGameAudioOverlay.module.css'
import type { PressToTalk } from './PressToTalk'

/** Over the room while somebody talks: what was understood, and where to lift the finger. */
export const GroupGameAudioOverlay = observer(function GroupGameAudioOverlay({
  talk,
}: {
  talk: PressToTalk
}) {
  return talk.isOpen ? <Overlay talk={talk} /> : null
})

const Overlay = observer(function Overlay({ talk }: { talk: PressToTalk }) {
  const { state, target, text } = talk
  const isEditing = state === 'editing'
  const box = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => () => fadeOut(box.current!, 200), [])
  useEffect(() => (isEditing ? navigator.openWithin(() => talk.close()) : undefined), [isEditing, talk])
  if (state === 'starting') {
    return (
      <div ref={box} className={styles.starting}>
        <Spinner size={40} />
      </div>
    )
  }
  return (
    // biome-ignore lint/a11y: keeps taps from the room
    <div
      ref={box}
      className={styles.overlay}
      data-editing={isEditing || undefined}
      onClick={(e) => e.stopPropagation()}
    >
      <span className={styles.label} data-shown={!!text || undefined} aria-hidden>
        {S.current.refineText}
      </span>
      <div key={String(isEditing)} className={styles.said} data-empty={!text || undefined}>
        {isEditing ? (
          <Editor talk={talk} />
        ) : (
          <>
            {text && <Said text={text} />}
            <GroupGameAudioWaveBar />
          </>
        )}
      </div>
      <div className={styles.buttons}>
        <Target talk={talk} name="close" icon="ic_group_game_audio_close" label={S.current.cancel} />
        {isEditing ? (
          <button
            type="button"
            className={styles.button}
            data-on={!!text.trim()}
            disabled={!text.trim()}
            aria-label={S.current.send}
            onClick={() => talk.finish(text)}
          >
            <PictureIcon name="ic_group_game_audio_send" size={24} />
          </button>
        ) : (
          <Target talk={talk} name="edit" icon="ic_group_game_audio_edit" label={S.current.refineText} />
        )}
      </div>
      {!isEditing && (
        <p className={styles.tip}>
          {target === 'edit'
            ? S.current.releaseToEditText
            : target === 'close'
              ? S.current.cancel
              : S.current.releaseToSend}
        </p>
      )}
    </div>
  )
})

/** Its end is what was said last. */
function Said({ text }: { text: string }) {
  const box = useRef<HTMLParagraphElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: new words are below
  useEffect(() => {
    box.current!.scrollTo({ top: box.current!.scrollHeight, behavior: 'smooth' })
  }, [text])
  return <p ref={box}>{text}</p>
}

const Editor = observer(function Editor({ talk }: { talk: PressToTalk }) {
  const field = useRef<HTMLTextAreaElement>(null)
  const [isHeard] = useState(talk.text !== '')
  // Whoever has asked to change it mostly goes on at its end.
  useLayoutEffect(() => {
    const { value, scrollHeight } = field.current!
    field.current!.focus()
    field.current!.setSelectionRange(value.length, value.length)
    field.current!.scrollTop = scrollHeight
  }, [])
  return (
    <textarea
      ref={field}
      rows={3}
      value={talk.text}
      aria-label={S.current.refineText}
      placeholder={isHeard ? undefined : S.current.unableToRecognizeWords}
      onChange={({ target }) => talk.edit(target.value)}
    />
  )
})

interface TargetProps {
  talk: PressToTalk
  name: 'close' | 'edit'
  icon: PictureName
  label: string
}

const Target = observer(function Target({ talk, name, icon, label }: TargetProps) {
  return (
    <button
      ref={(element) => {
        if (element) talk.buttons.set(name, element)
        return () => void talk.buttons.delete(name)
      }}
      type="button"
      className={styles.button}
      data-on={talk.target === name}
      aria-label={label}
      onClick={() => name === 'close' && talk.close()}
    >
      <PictureIcon name={icon} size={24} />
    </button>
  )
})

const bars = Array.from({ length: 9 }, (_, index) => index)

function GroupGameAudioWaveBar() {
  return (
    <div className={styles.wave} aria-hidden>
      {bars.map((bar) => (
        <i
          key={bar}
          style={{ animationDuration: `${300 + ((bar * 73) % 200)}ms`, animationDelay: `${-bar * 100}ms` }}
        />
      ))}
    </div>
  )
}
