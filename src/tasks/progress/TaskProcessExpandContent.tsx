/*
 * Shows the steps of a task as they arrive, and below them what is going on now. A
 * `TaskProcessExpandController` holds the steps and the phase; the effects here tell it which task
 * to load and that someone is looking. Both components are observers, so changes in the controller
 * render them again.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../l10n/S'
import type { ProcessList } from '../../model/task/ProcessList'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { AnimatedWaveText } from '../../ui/widgets/motion/AnimatedWaveText'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './TaskProcessExpandContent.module.css'
import { TaskProcessExpandController } from './TaskProcessExpandController'
import { TaskStepView } from './TaskStepView'

interface Props {
  task: ProcessList
  isFinished: boolean
}

/** The steps of the assistant's work on a task. */
export const TaskProcessExpandContent = observer(function TaskProcessExpandContent({
  task,
  isFinished,
}: Props) {
  // Looked up once per mount. A later `task` goes to this same controller through `initTask`.
  const [controller] = useState(() => TaskProcessExpandController.of(task))
  useEffect(() => controller.initTask(task, isFinished), [controller, task, isFinished])
  // Unmounting only clears the flag and doesn't stop the controller. Watched tasks are spared when
  // connections run short.
  useEffect(() => {
    controller.isWatched = true
    return () => {
      controller.isWatched = false
    }
  }, [controller])
  const { steps, phase } = controller
  return (
    <div className={styles.steps}>
      {steps.items.map((step, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: steps are only ever appended
        <CommonErrorWidget key={index} resetKey={step}>
          <TaskStepView step={step} isInProgress={phase === 'loading' && index === steps.items.length - 1} />
        </CommonErrorWidget>
      ))}
      <CurrentActivity controller={controller} />
    </div>
  )
})

/** The current activity below the steps. Without steps, a loading indicator. After an error, a button to retry. */
const CurrentActivity = observer(function CurrentActivity({
  controller,
}: {
  controller: TaskProcessExpandController
}) {
  const { phase, steps } = controller
  const isEmpty = steps.items.length === 0
  // Loading that ended without a single step counts as a failure too, as there would be nothing to
  // see. After a real failure, the button also appears below steps that did arrive.
  if (phase === 'failed' || (phase === 'loaded' && isEmpty)) {
    return (
      <div className={styles.failure}>
        {S.current.contentFailedToLoad}
        <TapHigh onTap={() => controller.retry()}>{S.current.retry}</TapHigh>
      </div>
    )
  }
  // While waiting for a connection, this text takes precedence over that of the steps, which may
  // be outdated.
  const text = phase === 'waiting' ? S.current.retrieving : steps.rainbowText
  if (text) return <AnimatedWaveText className={styles.now} text={text} colors={waveColors} />
  return isEmpty ? <img className={styles.loading} src={svgUrl('loading')} alt="" /> : null
})

const waveColors = ['#a5a5a5', '#fff', '#a5a5a5'] as const
