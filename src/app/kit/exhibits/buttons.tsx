/*
 * Gallery page for buttons, fields and other controls that can be tried out. Those that need state
 * or a ref are wrapped in small components below, since `KitPage` calls `render` as a plain
 * function while rendering itself: a hook used directly in there would belong to `KitPage`, and
 * break its hook order when another tab is opened. The remaining controls just show a toast or
 * ignore their changes.
 */
import { useRef, useState } from 'react'
import { showInfoToast } from '../../../core/feedback/toastUtil'
import { CustomButton } from '../../../ui/widgets/CustomButton'
import { CustomSingleSelect } from '../../../ui/widgets/CustomSingleSelect'
import { EditText } from '../../../ui/widgets/EditText'
import { CommonIconWidget } from '../../../ui/widgets/images/CommonIconWidget'
import { AnimatedPageIndicator } from '../../../ui/widgets/motion/AnimatedPageIndicator'
import { ShakeWidget, type ShakeWidgetState } from '../../../ui/widgets/motion/ShakeWidget'
import { RichTextWithLinks } from '../../../ui/widgets/RichTextWithLinks'
import { RoundIconButton } from '../../../ui/widgets/RoundIconButton'
import { SearchGroupsField } from '../../../ui/widgets/SearchGroupsField'
import { Switch } from '../../../ui/widgets/Switch'
import { TapHigh } from '../../../ui/widgets/TapHigh'
import { Example } from '../Exhibit'

/**
 * `Switch` is told whether it is on, so the state has to live here for a tap to have a visible
 * effect.
 */
function SwitchExample() {
  const [isOn, setOn] = useState(true)
  return (
    <Switch isOn={isOn} onToggle={() => setOn(!isOn)}>
      Pin Chat
    </Switch>
  )
}

/**
 * Shared by the samples without an effect of their own, so that a tap can be seen to arrive.
 */
const showTappedToast = () => showInfoToast('Tapped')

export const exhibit = {
  title: 'Buttons and fields',
  // The disabled button gets the handler too, so a toast would reveal that it still reacts. The
  // text with links is written in braces because JSX doesn't turn `\n` into a line break in a
  // plain quoted attribute. Both keys of its map occur in the text word for word.
  render: () => (
    <>
      <Example name="Switch">
        <SwitchExample />
      </Example>
      <Example name="CustomButton">
        <CustomButton type="primary" padding={[12, 24]} onPressed={showTappedToast}>
          Invite Friends
        </CustomButton>
        <CustomButton type="outlined" onPressed={showTappedToast}>
          Cancel
        </CustomButton>
        <CustomButton type="disabled" onPressed={showTappedToast}>
          Create
        </CustomButton>
      </Example>
      <Example name="TapHigh, CommonIconWidget, RoundAction">
        <TapHigh onTap={showTappedToast}>Tap me</TapHigh>
        <CommonIconWidget icon="ic_mine_close" label="Close" onTap={showTappedToast} />
        <CommonIconWidget icon="ic_new_icon_download" label="Download" onTap={showTappedToast} />
        <RoundIconButton icon="icon_album" label="Album" onTap={showTappedToast} />
      </Example>
      <Example name="EditText">
        <EditTextExample hintText="Write Something" />
        <EditTextExample hintText="Search" maxLine={1} size={14} />
      </Example>
      <SearchGroupsField hintText="Search Group" onChanged={() => {}} />
      <Example name="RichTextWithLinks">
        <RichTextWithLinks
          text={'By signing in, you are agreeing to the\nTerms Of Service and Privacy Policy.'}
          links={
            new Map([
              ['Terms Of Service', showTappedToast],
              ['Privacy Policy', showTappedToast],
            ])
          }
        />
      </Example>
      <Example name="CustomSingleSelect">
        <div style={{ flex: 1 }}>
          <CustomSingleSelect onChanged={() => {}} />
        </div>
      </Example>
      <Example name="AnimatedPageIndicator, ShakeWidget">
        <PageIndicatorExample />
        <ShakeExample />
      </Example>
    </>
  ),
}

/**
 * Keeps the text that is typed, as `EditText` gets its value from outside. Each use has its own
 * state, so the two fields don't share their text.
 */
function EditTextExample(props: { hintText: string; maxLine?: number; size?: number }) {
  const [text, setText] = useState('')
  return <EditText value={text} onChanged={setText} {...props} />
}

function PageIndicatorExample() {
  const [page, setPage] = useState(0)
  // Each tap moves on by one and wraps around: with 4 pages, 3 is followed by (3 + 1) % 4 = 0, so
  // the index stays below `count`.
  return (
    <TapHigh onTap={() => setPage((page + 1) % 4)}>
      <AnimatedPageIndicator currentIndex={page} count={4} />
    </TapHigh>
  )
}

function ShakeExample() {
  // The shake is started by a call on the widget's handle rather than by a prop. The ref is null
  // until the widget has mounted, hence the optional call.
  const shaken = useRef<ShakeWidgetState>(null)
  return (
    <ShakeWidget ref={shaken}>
      <CustomButton type="outlined" borderWidth={1} onPressed={() => shaken.current?.shake()}>
        Shake me
      </CustomButton>
    </ShakeWidget>
  )
}
