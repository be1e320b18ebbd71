import { ComAppBar } from '../../../ui/widgets/ComAppBar'
import { PersonaBadges } from '../../../ui/widgets/PersonaBadges'
import { PictureIcon } from '../../../ui/widgets/PictureIcon'
import { Spinner } from '../../../ui/widgets/Spinner'
import styles from './bars.module.css'

const long = 'Sunday football with everybody who ever said they would come'
const badges = <PersonaBadges mbti="INTJ" gender="Female" zodiac="Leo" />

export const exhibit = {
  title: 'App bar',
  render: () => (
    <div className={styles.bars}>
      <ComAppBar title="Settings" />
      <ComAppBar title="Settings" backgroundColor="#fff" textColor="#000" leadingColor="#000" />
      <ComAppBar title={long} />
      <ComAppBar title={long} exceedMaxLinesReplaceTitle="24 members" />
      <ComAppBar
        title={long}
        actions={
          <div className={styles.action}>
            <PictureIcon name="ic_chart_top_share" size={24} />
          </div>
        }
      />
      <ComAppBar title="Zorvi" isZorvi badges={badges} onTitlePressed={() => {}} />
      <ComAppBar title={long} isZorvi badges={badges} />
      <ComAppBar title="Sunday football" isConnected={false} />
      <ComAppBar title={long} isConnected />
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
