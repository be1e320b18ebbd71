/*
 * Gallery page for the box, border, shape and text widgets that paint their own background or
 * outline. Everything is static: the samples differ only in their props, and each is given a size
 * or content so that there is something to see.
 */
import { BlurryContainer } from '../../../ui/widgets/boxes/BlurryContainer'
import { buildMineBg } from '../../../ui/widgets/boxes/buildMineBg'
import { ContainerBox } from '../../../ui/widgets/boxes/ContainerBox'
import { GradientBorderContainer } from '../../../ui/widgets/boxes/GradientBorderContainer'
import { SvgShapeContainer } from '../../../ui/widgets/boxes/SvgShapeContainer'
import { GradientText } from '../../../ui/widgets/text/GradientText'
import { Example } from '../Exhibit'

/**
 * A complete CSS gradient, shared by the borders and the text. `ContainerBox` and
 * `SvgShapeContainer` take lists of colours instead.
 */
const rainbowGradient = 'linear-gradient(to right, #00d4fd, #5e57fe, #cb53ba)'

export const exhibit = {
  title: 'Boxes',
  // The three `ContainerBox` samples cover a gradient with equal corners, a bordered box rounded
  // only at the top, and a picture over a colour. The shape's path is drawn in a space of 240 by
  // 44 but placed in a box of 140 by 36, so it also shows what happens at another aspect ratio.
  // `BlurryContainer` lies on a gradient, because a blur over a plain colour couldn't be seen.
  // `buildMineBg` is called as a function around its content, within a fixed height.
  render: () => (
    <>
      <Example name="ContainerBox">
        <ContainerBox width={80} height={48} radius={10} jBColors={['#5e57fe', '#00d4fd']} alignment="center">
          Box
        </ContainerBox>
        <ContainerBox
          width={80}
          height={48}
          topLeftRadius={30}
          topRightRadius={30}
          boxColor="transparent"
          borderColor="#fff"
          alignment="bottomRight"
        >
          Sheet
        </ContainerBox>
        <ContainerBox width={120} height={48} radius={10} boxColor="#020d26" image="message_bg" />
      </Example>
      <Example name="GradientBorderContainer, one gradient and two">
        <GradientBorderContainer
          strokeWidth={1}
          borderRadius={12}
          gradients={[rainbowGradient]}
          width={100}
          height={44}
        />
        <GradientBorderContainer
          strokeWidth={3}
          borderRadius={12}
          gradients={[rainbowGradient, 'linear-gradient(#fff, transparent)']}
          width={100}
          height={44}
        />
      </Example>
      <Example name="SvgShapeContainer">
        <div style={{ width: 140, height: 36 }}>
          <SvgShapeContainer
            path="M12 0H228Q240 0 236 12L228 34Q224 44 212 44H12Q0 44 0 32V12Q0 0 12 0Z"
            colors={['#5e57fe', '#cb53ba']}
            borderColor="#fff"
          >
            Round 1
          </SvgShapeContainer>
        </div>
      </Example>
      <Example name="GradientText, BlurryContainer">
        <GradientText text="Ana calls" gradient={rainbowGradient} />
        <ContainerBox jBColors={['#00d4fd', '#5e57fe']} padding={16} radius={12}>
          <BlurryContainer color="rgb(255 255 255 / 12%)" blur={6} padding={10} radius={8} elevation={1}>
            On glass
          </BlurryContainer>
        </ContainerBox>
      </Example>
      <div style={{ height: 320 }}>{buildMineBg(<Example name="buildMineBg">The voice room</Example>)}</div>
    </>
  ),
}
