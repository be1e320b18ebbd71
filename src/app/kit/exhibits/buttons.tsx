import { useRef, useState } from 'react'
import { showInfoToast } from '../../../core/feedback/toastUtil'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { CustomSingleSelect } from '../../../ui/widgets/CustomSingleSelect'
import { EditText } from '../../../ui/widgets/EditText'
import { CommonIconWidget } from '../../../ui/widgets/images/CommonIconWidget'
import { AnimatedPageIndicator } from '../../../ui/widgets/motion/AnimatedPageIndicator'
import { ShakeWidget, type ShakeWidgetState } from '../../../ui/widgets/motion/ShakeWidget'
import { RichTextWithLinks } from '../../../ui/widgets/RichTextWithLinks'
import { RoundAction } from '../../../ui/widgets/RoundAction'
import { SearchGroupsField } from '../../../ui/widgets/SearchGroupsField'
import { Switch } from '../../../ui/widgets/Switch'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { Piece } from '../Exhibit'

function Switches() {
  const [isOn, setOn] = useState(true)
  return (
    <Switch isOn={isOn} onToggle={() => setOn(!isOn)}>
      Pin Chat
    </Switch>
  )
}

const tapped = () => showInfoToast('Tapped')

export const exhibit = {
  title: 'Buttons and fields',
  render: () => (
    <>
      <Piece name="Switch">
        <Switches />
      </Piece>
      <Piece name="CustomButton">
        <CustomButton type="primary" padding={[12, 24]} onPressed={tapped}>
          Invite Friends
        </CustomButton>
        <CustomButton type="outlined" onPressed={tapped}>
          Cancel
        </CustomButton>
        <CustomButton type="disabled" onPressed={tapped}>
          Create
        </CustomButton>
      </Piece>
      <Piece name="TapHigh, CommonIconWidget, RoundAction">
        <TapHigh onTap={tapped}>Tap me</TapHigh>
        <CommonIconWidget icon="ic_mine_close" label="Close" onTap={tapped} />
        <CommonIconWidget icon="ic_new_icon_download" label="Download" onTap={tapped} />
        <RoundAction icon="icon_album" label="Album" onTap={tapped} />
      </Piece>
      <Piece name="EditText">
        <Field hintText="Write Something" />
        <Field hintText="Search" maxLine={1} size={14} />
      </Piece>
      <SearchGroupsField hintText="Search Group" onChanged={() => {}} />
      <Piece name="RichTextWithLinks">
        <RichTextWithLinks
          text={'By signing in, you are agreeing to the\nTerms Of Service and Privacy Policy.'}
          links={
            new Map([
              ['Terms Of Service', tapped],
              ['Privacy Policy', tapped],
            ])
          }
        />
      </Piece>
      <Piece name="CustomSingleSelect">
        <div style={{ flex: 1 }}>
          <CustomSingleSelect onChanged={() => {}} />
        </div>
      </Piece>
      <Piece name="AnimatedPageIndicator, ShakeWidget">
        <Pages />
        <Shaken />
      </Piece>
    </>
  ),
}

function Field(props: { hintText: string; maxLine?: number; size?: number }) {
  const [text, setText] = useState('')
  return <EditText value={text} onChanged={setText} {...props} />
}

function Pages() {
  const [page, setPage] = useState(0)
  return (
    <TapHigh onTap={() => setPage((page + 1) % 4)}>
      <AnimatedPageIndicator currentIndex={page} count={4} />
    </TapHigh>
  )
}

function Shaken() {
  const shaken = useRef<ShakeWidgetState>(null)
  return (
    <ShakeWidget ref={shaken}>
      <CustomButton type="outlined" borderWidth={1} onPressed={() => shaken.current?.shake()}>
        Shake me
      </CustomButton>
    </ShakeWidget>
  )
}
