/*
 * Renders the upgrade screen and connects it to two objects that live as long as the page: a
 * `SubscribeMemberLogic` with the plans and the selection, and a `PurchaseFlow` that is built on
 * that logic. On mount the page loads the plans and connects to the store. The tabs and price
 * cards write the selection into the logic, and the observer components read it back, so they
 * share state without callbacks between them. The upgrade and restore buttons go to the purchase
 * flow, which is disposed when the page closes.
 */
import { observer } from 'mobx-react-lite'
import { useCallback, useEffect, useRef, useState } from 'react'
import { Global } from '../../core/environment/Global'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { DescriptionItem } from '../../model/plan/SubscriptionPlan'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { fileCache } from '../../platform/files/FileCache'
import type { SubscribeMemberProps } from '../../routes/plansPage'
import { openUrl } from '../../ui/media/web/openUrl'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { useRetryWhenOnline } from '../../ui/screen/useRetryWhenOnline'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GlobalNetCache } from '../../user/plan/GlobalNetCache'
import type { PlanOffer } from '../../user/plan/PlanCatalog'
import { openFeatureVideo } from '../videos/openFeatureVideo'
import { PurchaseFlow } from './PurchaseFlow'
import { priceTexts } from './priceTexts'
import { SubscribeMemberLogic } from './SubscribeMemberLogic'
import styles from './SubscribeMemberPage.module.css'

/** Lets the user compare the plans, their features and prices, and buy one. */
export const SubscribeMemberPage = observer(function SubscribeMemberPage({
  onPurchaseDelivered = () => {},
}: SubscribeMemberProps) {
  // The initializer function runs on the first render only, so the selection survives rerenders.
  const [logic] = useState(() => new SubscribeMemberLogic())
  // Must come after `logic`, which it receives. It keeps the `onPurchaseDelivered` of the first
  // render, so a different callback passed later has no effect.
  const [purchaseFlow] = useState(() => new PurchaseFlow(logic, onPurchaseDelivered))
  const background = useBackground()
  const load = useCallback(
    ({ isAutoRetry = false } = {}) => {
      // Neither call waits for the other, and both run again on each retry. A retry by hand shows
      // loading and errors, an automatic one stays silent.
      void logic.loadSubscriptionData({ isAutoRetry })
      void purchaseFlow.connectToStore()
    },
    [logic, purchaseFlow],
  )
  // `load` depends on two objects that never change, so a rerender doesn't load the plans again.
  useEffect(() => {
    load()
    return () => purchaseFlow.dispose()
  }, [load, purchaseFlow])
  // A callback is passed only after a failed load. A successful load resets `hasFailed`, which
  // withdraws the callback again.
  useRetryWhenOnline(logic.hasFailed ? () => load({ isAutoRetry: true }) : undefined)
  // The failure text needs both a failed load and no catalog, so cached plans stay usable after a
  // failed refresh. The upgrade button uses `aria-disabled` instead of `disabled`, so a tap still
  // reaches `handleUpgrade` when the selected plan is the current one.
  return (
    <div className={styles.page} style={{ backgroundImage: `url("${background}")` }}>
      <header className={styles.bar}>
        <button
          type="button"
          className={styles.back}
          aria-label={S.current.back}
          onClick={() => navigator.pop()}
        >
          <SvgIcon name="icon_back" size={24} />
        </button>
        <button type="button" className={styles.restore} onClick={() => void purchaseFlow.restore()}>
          {S.current.restore}
        </button>
      </header>
      <Title lines={[S.current.upgradeBig, S.current.yourplan]} />
      {logic.hasFailed && !logic.catalog && (
        <div className={styles.failure}>
          <p>{S.current.networkConnectionFailedPleaseTryAgain}</p>
          <button type="button" onClick={() => load()}>
            {S.current.retry}
          </button>
        </div>
      )}
      {logic.selectedPlan && (
        <>
          <Tabs logic={logic} />
          <Features logic={logic} />
          <Prices logic={logic} />
          <button
            type="button"
            className={styles.upgrade}
            aria-disabled={!logic.canUpgrade}
            onClick={() => void purchaseFlow.handleUpgrade()}
          >
            {logic.canUpgrade ? S.current.upgradeToXx(logic.selectedTab) : S.current.yourCurrentPlan}
          </button>
        </>
      )}
    </div>
  )
})

/** Longer lines get a smaller font. */
const maxTitleLineLength = 11

/** Two lines in every language. */
const Title = ({ lines }: { lines: readonly string[] }) => (
  <h1 className={styles.title} data-long={lines.some((line) => line.length > maxTitleLineLength)}>
    {lines.map((line) => (
      <span key={line}>{line}</span>
    ))}
  </h1>
)

/**
 * Must be an observer of its own: it reads `tabs` and `selectedTab` itself, and the page passes
 * only the unchanging `logic`.
 */
const Tabs = observer(function Tabs({ logic }: { logic: SubscribeMemberLogic }) {
  return (
    <div className={styles.tabs} role="tablist">
      {logic.tabs.map((name) => {
        const isSelected = name === logic.selectedTab
        // `undefined` removes the inline style, so a tab loses the image as soon as another one is
        // selected.
        const image = isSelected ? `url("${svgUrl('ic_subscribe_tab_bg')}")` : undefined
        return (
          <button
            key={name}
            type="button"
            role="tab"
            aria-selected={isSelected}
            style={{ backgroundImage: image }}
            onClick={() => logic.selectTab(name)}
          >
            {name}
          </button>
        )
      })}
    </div>
  )
})

const Features = observer(function Features({ logic }: { logic: SubscribeMemberLogic }) {
  const openFaq = () => openUrl({ title: '', url: `${Global.globalBaseUrl}/subscription/faq` })
  const openVideo = (item: DescriptionItem) => {
    // Sent without parameters, so `trackingPoint` doesn't add the user id either.
    logic.trackingPoint(AnalyticEvent.subscribePlay)
    openFeatureVideo(item)
  }
  // The key changes with the tab, so React builds a new list for each plan instead of updating the
  // old one. Each text is cut at `lastWordStart`, and its end shares a span with the icons. Only
  // the first item gets the FAQ button.
  return (
    <ul className={styles.features} key={logic.selectedTab}>
      {logic.selectedPlan?.description.map((item, index) => (
        <li key={item.text}>
          <SvgIcon name="ic_subscribe_to_icon" size={24} />
          <p>
            <HighlightNumbers text={item.text.slice(0, lastWordStart(item.text))} />
            <span>
              <HighlightNumbers text={item.text.slice(lastWordStart(item.text))} />
              {index === 0 && (
                <button type="button" aria-label={S.current.regardingCredits} onClick={openFaq}>
                  <SvgIcon name="ic_subscribe_question_icon" size={18} />
                </button>
              )}
              {item.iconUrl && (
                <button type="button" aria-label={item.text} onClick={() => openVideo(item)}>
                  <img src={item.iconUrl} alt="" />
                </button>
              )}
            </span>
          </p>
        </li>
      ))}
    </ul>
  )
})

/** Index of the last word or amount, which stays on the same line as the icons after it. */
function lastWordStart(text: string): number {
  // Finds a number with at most six other characters after it. "Up to 500 pics" matches at index
  // 6, so "500 pics" stays together. In "500 credits" eight characters follow the number, so there
  // is no match.
  const amount = text.search(/\d[\d.,]*\D{0,6}$/)
  // Without an amount, the part starts after the last space, but at most eight characters before
  // the end. This limits the part in texts without spaces: one of 20 characters is cut at index
  // 12. For texts shorter than eight characters, the first operand keeps the index from going
  // negative.
  return amount < 0 ? Math.max(text.lastIndexOf(' ') + 1, text.length - 8) : amount
}

/** Highlights numbers, because they are the main difference between the plans. */
const HighlightNumbers = ({ text }: { text: string }) =>
  text.split(/(\d[\d.,\u00a0\u202f]*\d|\d)/).map((part, index) => {
    // `split` with a capture group puts the matches at the odd indexes: "Get 1,500 credits"
    // becomes "Get ", "1,500", " credits". A text that starts with a number yields an empty first
    // part, so the rule still holds. A second capture group in the pattern would break it.
    const isNumber = index % 2 === 1
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text have no ids
    return isNumber ? <strong key={index}>{part}</strong> : part
  })

const Prices = observer(function Prices({ logic }: { logic: SubscribeMemberLogic }) {
  const { offers, selectedOffer } = logic
  const row = useRef<HTMLDivElement>(null)
  // The effect depends on the id and not on the offer object, so reloading the same products
  // doesn't scroll the row again.
  const selectedId = selectedOffer?.product.id
  // Scrolls to the selected price, so that users see what they are about to buy.
  useEffect(() => {
    // Finds the card by the `aria-checked` that `PriceCard` sets, so the two must stay in step.
    // Without a selected offer there is nothing to scroll to.
    const card = selectedId && row.current?.querySelector<HTMLElement>('[aria-checked="true"]')
    if (!card) return
    // Centers the card. With a row 320 wide and a card 100 wide at offset 300, the row scrolls to
    // 300 - 110 = 190.
    const left = card.offsetLeft - (row.current!.clientWidth - card.offsetWidth) / 2
    row.current!.scrollTo({ left, behavior: 'smooth' })
  }, [selectedId])
  // Has to stay below the hooks, because React needs the same hooks in each render, with or
  // without offers.
  if (!offers.length) return null
  return (
    <div ref={row} className={styles.prices} data-count={Math.min(3, offers.length)} role="radiogroup">
      {offers.map((offer) => (
        <PriceCard key={offer.product.id} logic={logic} offer={offer} />
      ))}
    </div>
  )
})

/**
 * `selectPrice` stores the plan under the selected tab. That fits because the cards come from
 * `offers`, which holds only plans of that tab.
 */
const PriceCard = observer(function PriceCard({
  logic,
  offer: { plan, product },
}: {
  logic: SubscribeMemberLogic
  offer: PlanOffer
}) {
  const { regularPrice, introPrice, billingPeriod, offerDescription } = priceTexts(product)
  return (
    <button
      type="button"
      role="radio"
      aria-checked={logic.selectedOffer?.product.id === product.id}
      onClick={() => logic.selectPrice(plan)}
    >
      <span>
        <strong>{introPrice ?? regularPrice}</strong>
        {introPrice && <s>{regularPrice}</s>}
        <small>
          {product.currencyCode}/{billingPeriod}
        </small>
      </span>
      <em>{offerDescription}</em>
    </button>
  )
})

/** The background image from the back end if it is cached, otherwise the built-in one. */
function useBackground(): string {
  // Starts with the built-in image, so the page has a background while the cache is being checked.
  const [background, setBackground] = useState(svgUrl('ic_subscribe_member_bg'))
  // A background that isn't cached yet is not downloaded here, and the built-in one stays.
  useEffect(() => {
    const url = GlobalNetCache.getSubscribeBackground()
    if (url)
      void fileCache
        .isCached(url)
        .then(async (isCached) => isCached && setBackground(await fileCache.url(url)))
  }, [])
  return background
}
