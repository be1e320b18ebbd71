/*
 * Reads unknown JSON as a list of slides and draws it as a card, or draws nothing if there is no
 * valid list. The same component serves the answer and the dialog: the button in the answer opens
 * the dialog with the raw `data`, which is parsed again there, and the button in the dialog closes
 * it. The first slide may be a cover, and the others are chapters.
 */
import { observer } from 'mobx-react-lite'
import { coercedText, type Decoded, isObject, listOf, recordOf, required, text } from '../../core/json/Codec'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { slideOutlineDialog } from '../pages'
import styles from './JsonPPtLay.module.css'

/**
 * `coercedText` also takes numbers, so an index of 1 is read as '1'. Fields can be missing, which
 * lets an empty object stand in for an invalid slide.
 */
const Slide = recordOf({
  index: coercedText,
  subtitle: text,
  presenter: coercedText,
  title: text,
  sections: listOf(text),
})
type Slide = Decoded<typeof Slide>

/** Invalid slides become empty ones, so that the following chapters keep their numbers. */
const Outline = recordOf({ slides: required(listOf({ read: (slide: unknown) => Slide.read(slide) ?? {} })) })

interface Props {
  data: unknown
  /** True in the dialog, which has more space. */
  isExpanded?: boolean
}

/** The outline of slides: their cover, chapters and sections. */
export const JsonPPtLay = observer(function JsonPPtLay({ data, isExpanded = false }: Props) {
  // An object without a list in `slides` gives undefined, and then the whole card is left out.
  const slides = isObject(data) ? Outline.read(data)?.slides : undefined
  if (!slides) return null
  return (
    <section className={`${styles.card} ${isExpanded ? styles.expanded : ''}`}>
      <header>
        <h4>{S.current.view}</h4>
        <span>
          {slides.length} {S.current.pages}
        </span>
        <TapHigh
          className={styles.fold}
          aria-label={isExpanded ? S.current.close : S.current.view}
          onTap={() => (isExpanded ? navigator.pop() : void slideOutlineDialog.open({ data }))}
        >
          <SvgIcon name={isExpanded ? 'icon_shrink' : 'icon_unfold'} size={20} />
        </TapHigh>
      </header>
      <div className={styles.slides}>
        {slides.map((slide, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: slides have no id
          <SlideOutline key={position} slide={slide} position={position} />
        ))}
      </div>
    </section>
  )
})

function SlideOutline({ slide, position }: { slide: Slide; position: number }) {
  // The index is compared as text because the codec has turned numbers into text. An outline that
  // starts with index 2 has no cover, and its first slide becomes chapter 0.
  const isCover = position === 0 && slide.index === '1'
  return isCover ? <CoverOutline slide={slide} /> : <ChapterOutline slide={slide} position={position} />
}

function CoverOutline({ slide: { subtitle, presenter = '' } }: { slide: Slide }) {
  return (
    <article className={styles.cover}>
      <h5>
        <SvgIcon name="ic_process_right" size={16} />
        P1 {'\u00a0'}
        {S.current.cover}
      </h5>
      <p>{subtitle}</p>
      <p className={styles.presenter}>Present: {presenter}</p>
    </article>
  )
}

/**
 * The page number comes from the data, but the chapter number from the position in the list. After
 * a cover at position 0, the slide with index 2 shows P2 and chapter 1. A slide that was invalid
 * has no index, title or sections, so only its heading remains, with a bare P.
 */
function ChapterOutline({
  slide: { index, title, sections = [] },
  position,
}: {
  slide: Slide
  position: number
}) {
  return (
    <article>
      <h5>
        <SvgIcon name="ic_process_right" size={16} />P{index} {'\u00a0'}
        {S.current.chapter} {position}
      </h5>
      <p>{title}</p>
      {sections.map((section, number) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: sections have no id
        <div key={number} className={styles.section}>
          <h6>Content {number + 1}</h6>
          {section}
        </div>
      ))}
    </article>
  )
}
