/*
 * Gallery page that stacks the app bar in its variants, so that they can be compared at a glance.
 * Short and long titles take turns with actions, badges, colours and connection states.
 */
import { ComAppBar } from '../../../ui/widgets/ComAppBar'
import { PersonaBadges } from '../../../ui/widgets/PersonaBadges'
import { Spinner } from '../../../ui/widgets/Spinner'
import { SvgIcon } from '../../../ui/widgets/SvgIcon'
import styles from './bars.module.css'

/**
 * Meant to be too long for one line, to show what gives way when a title competes with actions or
 * badges.
 */
const longTitle = 'Sunday football with everybody who ever said they would come'
const badges = <PersonaBadges mbti="INTJ" gender="Female" zodiac="Leo" />

export const exhibit = {
  title: 'App bar',
  // The long title appears both plain and with "24 members" as its replacement, which makes the
  // difference visible. The last bar has no leading button, only a spinner as its action.
  render: () => (
    <div className={styles.bars}>
      <ComAppBar title="Settings" />
      <ComAppBar title="Settings" backgroundColor="#fff" textColor="#000" leadingColor="#000" />
      <ComAppBar title={longTitle} />
      <ComAppBar title={longTitle} exceedMaxLinesReplaceTitle="24 members" />
      <ComAppBar
        title={longTitle}
        actions={
          <div className={styles.action}>
            <SvgIcon name="ic_chart_top_share" size={24} />
          </div>
        }
      />
      <ComAppBar title="Zorvi" isAssistantChat badges={badges} onTitlePressed={() => {}} />
      <ComAppBar title={longTitle} isAssistantChat badges={badges} />
      <ComAppBar title="Sunday football" isConnected={false} />
      <ComAppBar title={longTitle} isConnected />
      <ComAppBar
        title="No way back"
        showLeading={false}
        actions={
          <div className={styles.action}>
            <Spinner size={20} />
          </div>
        }
      />
    </div>
  ),
}
